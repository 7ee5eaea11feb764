import { expect, test } from 'vitest'
import { activityEntryText } from './activityTexts'

test.each([
  ['site_create', { site: 'a|{b}' }, 'Создан сайт a|{b}'],
  ['domain_renew', { domain: 'shop.ru', period: 1 }, 'Домен shop.ru продлён на 1 год'],
  ['domain_renew', { domain: 'shop.ru', period: '5' }, 'Домен shop.ru продлён на 5 лет'],
  ['constructor', {}, 'constructor'],
])('%s with %o', (type, vars, text) => {
  expect(activityEntryText(type, vars)).toBe(text)
})

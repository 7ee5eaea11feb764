import { mount } from '@vue/test-utils'
import { afterEach, expect, test, vi } from 'vitest'
import { h } from 'vue'
import { I18nT } from 'vue-i18n'
import { i18n, loadTexts, setLocale, t } from './i18n'

const warn = vi.spyOn(console, 'warn')
afterEach(() => expect(warn).not.toHaveBeenCalled())

test('Russian text is its own message', async () => {
  await setLocale('ru')
  for (const text of [
    'Сайт создан. Откройте его...',
    'Пишите на help@site.ru, скидка 50%',
    '@:ссылка, @.lower:x и %{',
    'Домены | Хостинг',
    `"Кавычки", 'одинарные' и «ёлочки»`,
    '<b>Важно</b>: {} и { a }',
    'a.b.c[0]',
    '',
    'constructor',
  ])
    expect(t(text)).toBe(text)
  expect(t('Осталось {0} из {1}', [3, 'пяти'])).toBe('Осталось 3 из пяти')
  expect(t('Привет, {name}!', { name: '{0}|@' })).toBe('Привет, {0}|@!')
})

test('a marked sense has an English of its own, and the mark is never shown', async () => {
  await loadTexts(() => Promise.resolve({ default: { Ключ: 'Key', 'Ключ{#tool}': 'Wrench' } }))
  const senses = () => [t('Ключ'), t('Ключ{#tool}'), t('Ключ{#water}')]
  await setLocale('en')
  expect(senses()).toEqual(['Key', 'Wrench', 'Ключ'])
  await setLocale('ru')
  expect(senses()).toEqual(['Ключ', 'Ключ', 'Ключ'])
})

test('plural forms', async () => {
  const texts = {
    [`{n} сайт|{n} сайта|{n} сайтов`]: '{n} site|{n} sites',
    'Сайт создан. Откройте его.': 'The site is made. Open it.',
  }
  await loadTexts(() => Promise.resolve({ default: texts }))
  const sites = '{n} сайт|{n} сайта|{n} сайтов'
  await setLocale('ru')
  expect([0, 1, 2, 5, 11, 21, 22, 111].map((n) => t(sites, n))).toEqual([
    '0 сайтов',
    '1 сайт',
    '2 сайта',
    '5 сайтов',
    '11 сайтов',
    '21 сайт',
    '22 сайта',
    '111 сайтов',
  ])
  expect([3, 1.5].map((n) => t('сайт|сайта|сайтов', { n }))).toEqual(['сайта', 'сайта'])
  await setLocale('en')
  expect([1, 2].map((n) => t(sites, n))).toEqual(['1 site', '2 sites'])
  expect(t('{n} день|{n} дня|{n} дней', 5)).toBe('5 дней')
  expect(t('Сайт создан. Откройте его.')).toBe('The site is made. Open it.')
})

test('components as arguments', async () => {
  await setLocale('ru')
  const page = mount(
    () => h(I18nT, { keypath: 'Читайте {0} здесь.', tag: 'p', scope: 'global' }, () => h('a', 'правила')),
    {
      global: { plugins: [i18n] },
    },
  )
  expect(page.html()).toBe('<p>Читайте <a>правила</a> здесь.</p>')
})

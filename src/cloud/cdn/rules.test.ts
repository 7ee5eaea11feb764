import { expect, test } from 'vitest'
import type { CdnCreateError } from '@/service-definitions/cloudCdn.v1'
import { CdnOrderRefusal } from './create/orderRefusal'
import { sentOrigin } from './create/origin'
import { matchPasted, toSentOrigin } from './domains/names'
import { normalizeCdnSettings, switched } from './settings/cdnSettings'
import { browserCachingRules, cachingRules, toRequestHeaders, toResponseHeaders } from './settings/dialogs/rules'

test('what is not received is off, but for compression; a switch keeps the parameters', () => {
  const received = { cors: { enabled: true, value: ['a.ru'], always: true } }
  const settings = normalizeCdnSettings(received)
  expect(settings).toMatchObject({
    gzip_compression: { enable: true },
    stale: { enable: false, type: [] },
    ignore_cookie: false,
  })
  expect(normalizeCdnSettings({ gzip_compression: {} }).gzip_compression).toEqual({ enable: false })
  expect(settings.cors.value).not.toBe(received.cors.value)
  expect(switched(settings, 'cors', false)).toEqual({ cors: { enabled: false, value: ['a.ru'], always: true } })
  expect(switched(settings, 'gzip_compression', false)).toEqual({ gzip_compression: { enable: false } })
})

test.each([
  [' ', 'Поле обязательно для заполнения', 'Поле обязательно для заполнения'],
  ['0', 'Значение должно быть больше 0', 'Поле обязательно для заполнения'],
  ['-1', 'Значение должно быть больше 0', 'Значение не может быть отрицательным'],
  ['1.5', 'Допускаются только числа', 'Допускаются только числа'],
  ['31536000', undefined, undefined],
  ['31536001', ...Array(2).fill('Допускается значение не превышающее 31536000')],
])('the cache time "%s"', (text, ...messages) => {
  const judged = [cachingRules, browserCachingRules].map((rules) =>
    rules.map((rule) => rule(text)).find((verdict) => verdict !== true),
  )
  expect(judged).toEqual(messages)
})

test('an origin with a port or a folder is sent as typed, any other by its host', () => {
  const withMore = ['shop.ru:8443', 'https://shop.ru/static/', 'shop.ru/static']
  expect(withMore.map(sentOrigin)).toEqual(withMore)
  expect(['https://shop.ru/', ' shop.ru ', 'Пекарня.рф'].map(sentOrigin)).toEqual([
    'shop.ru',
    'shop.ru',
    'xn--80ajpngj0i.xn--p1ai',
  ])
})

test('rows without a name or a value are no headers', () => {
  const rows = [
    { name: ' A ', value: [' 1 ', ''], always: true },
    { name: 'B', value: [' '] },
  ]
  expect(toResponseHeaders(rows)).toEqual({ enable: true, header: [{ name: 'A', value: ['1'], always: true }] })
  expect(toResponseHeaders(rows.slice(1))).toEqual({ enable: false, header: [] })
  expect(toRequestHeaders(rows)).toEqual({ enabled: true, value: { A: '1' } })
  expect(toRequestHeaders(rows.slice(1))).toEqual({ enabled: true, value: {} })
})

const general = 'Произошла ошибка при создании CDN'
test.each<[CdnCreateError, string, string?]>([
  [{}, general],
  [{ domain_error: [], error: { code: 'INSUFFICIENT_FUNDS' } }, general],
  [
    { domain_error: [{ code: 'DOMAIN_NOT_FOUND', domain: 'a.xn--p1ai' }, { code: '_' }] },
    `${general}\na.рф: домен не найден`,
  ],
  [{ error: { code: 'SERVICE_DISABLED', message: 'Closed' } }, 'Closed', 'SERVICE_DISABLED'],
  [
    { error: { code: 'SERVICE_DISABLED', message: 'Creation of CDN resources is temporarily unavailable.' } },
    'Создание новых ресурсов временно недоступно',
    'SERVICE_DISABLED',
  ],
])('the refused order %j', (refusal, message, code = undefined) => {
  const error = new CdnOrderRefusal(refusal)
  expect([error.message, error.code]).toEqual([message, code])
})

test.each([
  ['CDN.A.RU ', 'cdn.a.ru'],
  ['https://img.a.ru/logo', 'img.a.ru'],
  ['a.ru', undefined],
])('pasting "%s" chooses %s', (text, choice) => {
  expect(matchPasted(text, ['cdn.a.ru', 'old.cdn.a.ru', 'img.a.ru'])).toBe(choice)
})

test('a site that may ask for content is named as browsers name it', () => {
  const typed = ['shop.ru', 'Пример.рф', 'https://Пример.рф:8443/', '//shop.ru', '*']
  expect(typed.map(toSentOrigin)).toEqual([
    'shop.ru',
    'xn--e1afmkfd.xn--p1ai',
    'https://xn--e1afmkfd.xn--p1ai:8443',
    '//shop.ru',
    '*',
  ])
})

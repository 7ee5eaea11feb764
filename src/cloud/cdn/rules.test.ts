import { expect, test } from 'vitest'
import type { CdnCreateError } from '@/service-definitions/cloudCdn.v1'
import { readPaths } from './actions/cache'
import { CdnOrderRefusal } from './create/orderRefusal'
import { namesPortOrFolder } from './create/origin'
import { matchPasted } from './domains/names'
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

test('an origin that names a port or a folder is told from others', () => {
  const origins = [
    'shop.ru:8443',
    ' 10.1.2.3:80 ',
    'https://shop.ru/static/',
    'shop.ru/static',
    'https://shop.ru/',
    'shop.ru',
    null,
  ]
  expect(origins.map(namesPortOrFolder)).toEqual([true, true, true, true, false, false, false])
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

test.each([
  ['/Платья 2027/синее платье.jpg \n/b.css', ['/Платья 2027/синее платье.jpg', '/b.css']],
  ['/a.png *.css  https://img.shop.ru/c d.js', ['/a.png', '*.css', '/c d.js']],
  ['HTTP://shop.ru/a\n\nshop.ru', ['/a', 'shop.ru']],
])('the cache paths "%s"', (text, paths) => {
  expect(readPaths(text)).toEqual(paths)
})

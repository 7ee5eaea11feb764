import { expect, test } from 'vitest'
import { deriveBucketName } from './create/bucketName'
import { encodeDisposition, readHeader } from './files/headers'
import { folderOf, nameOf, toPrefix, toSegments } from './files/objects'
import { cutIntoParts } from './files/S3BucketClient'
import { toSentOrigin, toShownOrigin, validateOrigin } from './settings/corsOrigin'

const long = 'a'.repeat(60)

test.each<[string, string[], string]>([
  ['Мой  склад', [], 'moi-sklad'],
  ['Store', ['k7-store', 'k7-store-3', 'k7-store-old', 'k7-stores-9'], 'store-4'],
  ['a.b', ['k7-axb'], 'a.b'],
  ['k7-photos. _', [], 'photos'],
  [`${'a'.repeat(59)} b`, [], 'a'.repeat(59)],
  [`${long}bc`, [`k7-${long}`], `${'a'.repeat(58)}-2`],
  [long, [`k7-${long}`, `k7-${'a'.repeat(58)}-2`], `${'a'.repeat(58)}-3`],
])('the storage "%s" beside %j gets the bucket "%s"', (name, slugs, bucket) => {
  expect(deriveBucketName(name, 'k7-', slugs)).toBe(bucket)
})

const mebibyte = 1024 ** 2
test.each([
  [100 * mebibyte, [100 * mebibyte]],
  [105 * mebibyte - 1, [105 * mebibyte - 1]],
  [105 * mebibyte, [100 * mebibyte, 5 * mebibyte]],
  [300 * mebibyte + 1, [100 * mebibyte, 100 * mebibyte, 100 * mebibyte + 1]],
])('%i bytes go up in the parts %j', (size, parts) => {
  const file = { size, slice: (start: number, end: number) => end - start }
  expect(cutIntoParts(file as never)).toEqual(parts)
})
test('the largest file that a storage holds has no more parts than it takes', () =>
  expect(cutIntoParts({ size: 5 * 1024 ** 4, slice: () => 0 } as never).length).toBeLessThanOrEqual(10_000))

test.each(['', 'a/', 'a//', '/', '100%/c#d?e/', 'a/../'])('the address keeps the folder "%s"', (prefix) => {
  expect(toSegments(prefix).filter((segment) => /^\.{0,2}$/.test(segment))).toEqual([])
  expect(toPrefix(toSegments(prefix))).toBe(prefix)
})

test.each([
  ['a.txt', '', 'a.txt'],
  ['a/b/', 'a/', 'b'],
  ['a//', 'a/', ''],
  ['a//b', 'a//', 'b'],
])('"%s" lies in "%s" as "%s"', (key, folder, name) => {
  expect([folderOf({ key }), nameOf({ key })]).toEqual([folder, name])
})

test.each([
  ['attachment; filename="a b.pdf"', 'attachment; filename="a b.pdf"'],
  ['attachment; filename="я (1).pdf"; size=3', "attachment; filename*=UTF-8''%D1%8F%20%281%29.pdf; size=3"],
  ['inline; filename=я', "inline; filename*=UTF-8''%D1%8F"],
])('the disposition %s is sent as %s', (typed, sent) => {
  expect(encodeDisposition(typed)).toBe(sent)
  expect(readHeader(sent)).toBe(sent)
})

test('a header in UTF-8 is read as its letters', () => expect(readHeader('filename=\xd1\x8f')).toBe('filename=я'))

test.each([
  ['*', true],
  ['https://shop.example.ru:8443', true],
  ['http://192.0.2.1', true],
  ['shop.ru', 'Домен или IPv4 должен быть указан вместе с протоколом'],
  ['https://shop.ru/', 'URL не должен содержать символ / в конце'],
  ['https://shop.ru/cart', 'Некорректный домен или IPv4'],
  ['https://shop.ru:80:90', 'Некорректный домен или IPv4'],
  ['https://shop.ru:65536', 'Некорректный домен или IPv4'],
])('the origin %s: %s', (origin, verdict) => expect(validateOrigin(origin)).toBe(verdict))

test.each([
  ['*', '*', '*'],
  ['https://Пример.рф:8443', 'https://xn--e1afmkfd.xn--p1ai:8443', 'https://пример.рф:8443'],
  ['Https://Shop.RU:443', 'https://shop.ru', 'https://shop.ru'],
  ['http://192.0.2.1', 'http://192.0.2.1', 'http://192.0.2.1'],
])('the origin %s is sent as %s and shown as %s', (typed, sent, shown) => {
  expect(validateOrigin(typed)).toBe(true)
  expect(toSentOrigin(typed)).toBe(sent)
  expect(toShownOrigin(sent)).toBe(shown)
})

import { expect, test } from 'vitest'
import { suggestName, suggestServerName, validateFile, validateLink } from './rules'

test.each([
  ['disk.QCOW2', 44_040_192, true],
  ['myrawdisk', 515_396_075_520, true],
  ['disk.raw.tar', 2 ** 30, false],
  ['disk.img', 44_040_191, false],
  ['disk.img', 515_396_075_521, false],
])('the file %s of %i bytes passes: %s', (name, size, passes) => {
  expect(validateFile({ name, size }) === true).toBe(passes)
})

test.each([
  ['https://a.example/disk.raw', true],
  ['a.example/disk.raw', 'Указанная строка не является валидным URL'],
  ['ftp://a.example/disk.raw', 'Поддерживаются только схемы https и http'],
])('the link %s', (link, verdict) => expect(validateLink(link)).toBe(verdict))

test.each([
  ['My Image (1).raw', 'My Image 1.raw'],
  [' a...b  c ', 'a.b c'],
  ['диск', 'File image'],
])('%s suggests the name %s', (source, name) => expect(suggestName(source, 'File image')).toBe(name))

test.each([
  ['Web (prod)', 'Web prod'],
  ['Склад 2', 'sklad-2'],
  ['', 'sklad-2'],
])('the image of the server "%s" is proposed as %s', (display_name, name) =>
  expect(suggestServerName({ display_name, slug: 'sklad-2' })).toBe(name),
)

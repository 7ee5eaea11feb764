/*
 * Pins down the add-on rules at their edges: where long texts are cut, which add-on an event
 * names, how versions compare and which links are kept.
 */
import { expect, test } from 'vitest'
import type { AddonInfo, AddonStatus } from '@/service-definitions/k8s.v1'
import { announcementOf, imagesOf, isIncompatible, judged, linksOf, shorten } from './addonRules'

// Of 85, 90 and 120 the latest within 80 to 100 wins, so 90; of 110 and 120 the earliest. A blank
// at 149 is the last character, and a cut needs something after it.
test.each([
  [[85, 90, 120], 90],
  [[40, 110, 120], 110],
  [[40], undefined],
  [[149], undefined],
])('150 characters with blanks at %j are cut at %s', (blanks, cut) => {
  const text = Array.from({ length: 150 }, (_, place) => (blanks.includes(place) ? ' ' : 'a')).join('')
  expect(shorten(text)).toBe(cut ? `${text.slice(0, cut)}…` : text)
})

const addons = (...statuses: (AddonStatus | undefined)[]): AddonInfo[] =>
  statuses.map((status, place) => ({ name: 'AB'[place], display_name: 'AB'[place], status, is_installed: !!status }))

// In the first row A has changed too, but to ERROR, which doesn't fit 'installed', so B is named.
// In the second B was installed before, so nothing is announced.
test.each([
  ['installed', addons('INSTALLING', 'INSTALLING'), addons('ERROR', 'INSTALLED'), 'B успешно установлен'],
  ['installed', addons('INSTALLING', 'INSTALLED'), addons('ERROR', 'INSTALLED'), undefined],
  ['deleted', addons('INSTALLED', 'REMOVING'), addons('REMOVING', undefined), 'B успешно удален'],
  ['created', addons('INSTALLING', undefined), addons('INSTALLED', 'PENDING'), 'B устанавливается'],
])('"%s" names only an add-on that has changed that way', (event, before, after, text) =>
  expect(announcementOf(`cloud.k8s.addon.${event}`, before, after)).toBe(text),
)

// Numbers are compared as numbers: 1.10 is above 1.9 and below 1.28. The service's own verdict
// beats the comparison.
test.each([
  [{ k8s_min_version: '1.28' }, undefined, true],
  [{ k8s_min_version: '1.9' }, undefined, false],
  [{ k8s_min_version: '1.28' }, true, false],
  [undefined, undefined, false],
])('an add-on with %o that the service judges %s: too new for 1.10 is %s', (meta, verdict, isTooNew) => {
  // The verdict is left out, not set to undefined: `judged` spreads the add-on last, so an
  // undefined key would wipe out the computed value.
  const addon = { name: '', meta, ...(verdict && { is_k8s_version_compatible: verdict }) }
  expect(isIncompatible(judged(addon, 'v1.10.2'))).toBe(isTooNew)
})

test('images go by version, and links lead only to web addresses', () => {
  const images = { docker_image: ['a', 'b', 'c'], docker_image_version: ['v1.9', '1.30'] }
  const addon = {
    name: '',
    meta: { ...images, official_url: 'javascript:alert(1)', docs_url: 'http://docs.example/' },
  }
  // 'c' has no version and so comes last.
  expect(imagesOf(addon).map(({ image }) => image)).toEqual(['b', 'a', 'c'])
  expect(linksOf(addon).map(({ href }) => href)).toEqual(['http://docs.example/'])
})

import { afterEach, expect, test, vi } from 'vitest'
import { settings } from '@/config'
import { imageAddress, imageSources, type ImageModifiers } from './images'

vi.mock('@/config', () => ({ settings: { APP_CLIENT_IMG_PROXY_BASE_URL: 'https://img.example/' } }))
afterEach(() => void Object.assign(settings, { APP_CLIENT_IMG_PROXY_BASE_URL: 'https://img.example/' }))

test.each<[string, ImageModifiers, string]>([
  ['/a/b.png', { width: 100 }, 'https://img.example/b/w:100/plain/cp/a/b.png@.webp'],
  ['/a/b.svg', {}, 'https://img.example/b/plain/cp/a/b.svg'],
  ['/a.png', { fit: 'cover', format: 'avif' }, 'https://img.example/b/rt:fill/f:avif/plain/cp/a.png@.avif'],
  ['https://other.example/a.png', { width: 5 }, 'https://other.example/a.png'],
  [`https://${location.host}/a.png`, {}, 'https://img.example/cp/plain/a.png@.webp'],
])('%s %o', (source, modifiers, address) => expect(imageAddress(source, modifiers)).toBe(address))

test('dense screens get a picture of twice the size', () =>
  expect(imageSources('/a.png', { width: 40, height: 30 }).srcset).toBe(
    'https://img.example/b/w:40/h:30/plain/cp/a.png@.webp 1x, https://img.example/b/w:80/h:60/plain/cp/a.png@.webp 2x',
  ))

test('other places', () => {
  expect(imageAddress('/7.png', {}, 'avatar')).toBe('https://img.example/a/plain/7.png@.webp')
  Object.assign(settings, { APP_CLIENT_IMG_PROXY_BASE_URL: '' })
  expect(imageAddress('/a.png', { width: 5 })).toBe('/a.png')
})

import { mount } from '@vue/test-utils'
import { expect, test } from 'vitest'
import { h, KeepAlive, nextTick, ref, shallowRef } from 'vue'
import { usePageHead } from './pageHead'

test('the shown page names the window, also when the old one leaves later', async () => {
  const name = ref('Сайты')
  const Child = { setup: () => (usePageHead(() => ({ title: `Сайт ${name.value}` })), () => null) }
  const Sites = { setup: () => (usePageHead(() => ({ title: name.value, description: 'Все сайты' })), () => null) }
  const Site = { setup: () => (usePageHead(() => ({ title: 'Рамка' })), () => h(Child)) }
  const page = shallowRef<object>(Sites)
  const app = mount(() => h(KeepAlive, () => h(page.value)))
  const description = () => document.querySelector<HTMLMetaElement>('meta[name=description]')?.content

  await nextTick()
  expect([document.title, description()]).toEqual(['Сайты', 'Все сайты'])
  page.value = Site
  await nextTick()
  name.value = 'a.ru'
  await nextTick()
  expect([document.title, description()]).toEqual(['Сайт a.ru', ''])
  page.value = Sites
  await nextTick()
  expect(document.title).toBe('a.ru')
  app.unmount()
  await nextTick()
  expect(document.title).toBe('Zorun')
})

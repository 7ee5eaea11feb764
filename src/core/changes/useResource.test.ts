import { expect, test, vi } from 'vitest'
import { createApp, h, KeepAlive, nextTick, ref } from 'vue'
import type { Resource } from './resource'
import { useResource } from './useResource'

const settle = () => new Promise((resolve) => setTimeout(resolve))

/** A kept-alive page that reads what the back end counts. */
async function openPage(key?: () => string | undefined) {
  const isShown = ref(true)
  const read = vi.fn(async (_: unknown, asked: string | undefined) => `${asked ?? 'read'} ${read.mock.calls.length}`)
  let text!: Resource<string, string | undefined>
  const Page = {
    setup() {
      text = useResource({ empty: () => '', read, key })
      return () => h('p', text.data)
    },
  }
  const app = createApp(() => h(KeepAlive, [isShown.value ? h(Page) : h({ render: () => h('i') })]))
  const element = document.createElement('div')
  app.mount(element)
  await settle()
  return { isShown, read, text, element, close: () => app.unmount() }
}

test('a kept-alive page shows what it had at once when it returns, and then the newest', async () => {
  const { isShown, element, text, close } = await openPage()
  expect(element.textContent).toBe('read 1')
  isShown.value = false
  await settle()
  isShown.value = true
  await nextTick()
  expect([element.textContent, text.isLoading]).toEqual(['read 1', false])
  await settle()
  expect(element.textContent).toBe('read 2')
  close()
  expect(text.data).toBe('')
})

test('it follows its key, and asks nothing while there is none', async () => {
  const period = ref<string>()
  const { element, read } = await openPage(() => period.value)
  expect(read).not.toHaveBeenCalled()
  for (const [chosen, shown] of [
    ['day', 'day 1'],
    ['week', 'week 2'],
    [undefined, ''],
  ]) {
    period.value = chosen
    await settle()
    expect(element.textContent).toBe(shown)
  }
})

import { enableAutoUnmount, flushPromises, mount } from '@vue/test-utils'
import { afterEach, expect, test, vi } from 'vitest'
import { defineAsyncComponent, defineComponent, h, KeepAlive, ref } from 'vue'
import { createVuetify } from 'vuetify'
import { useRunning } from '../actions/useRunning'
import ConfirmCard from './ConfirmCard.vue'
import DialogCard from './DialogCard.vue'
import DialogHost from './DialogHost.vue'
import { useDialog, type Dialog } from './useDialog'

enableAutoUnmount(afterEach)
vi.stubGlobal('visualViewport', undefined)

function openPage() {
  let dialog!: Dialog
  const isShown = ref(true)
  const Page = defineComponent(() => {
    dialog = useDialog()
    return () => h(DialogHost, { dialog })
  })
  const global = { plugins: [createVuetify()], stubs: { ZorunIcon: true }, config: { errorHandler: () => {} } }
  mount(() => h(KeepAlive, () => isShown.value && h(Page)), { attachTo: document.body, global })
  return { dialog, isShown }
}

async function press(goal: string) {
  await flushPromises()
  document.querySelector<HTMLElement>(`[st="${goal}"]`)!.click()
  await flushPromises()
}
async function escape() {
  await new Promise((resolve) => setTimeout(resolve)) // the widget set learns late which overlay is on top
  window.dispatchEvent(new KeyboardEvent('keydown', { key: 'Escape' }))
  await flushPromises()
}

test.each([false, true])('work deep in the content holds it open; interruptible: %s', async (interruptible) => {
  let finish!: () => void
  const Child = defineComponent(() => {
    const { run } = useRunning()
    return () => h('button', { st: 'send', onClick: () => run(() => new Promise<void>((end) => (finish = end))) })
  })
  const { dialog } = openPage()
  const Content = defineComponent(() => () => h(DialogCard, { title: '', goal: 'card', interruptible }, () => h(Child)))
  dialog.open(Content, {})
  await press('send')
  await escape()
  await press('card-close-button')
  expect(dialog.isOpen).toBe(!interruptible)

  finish()
  await flushPromises()
  await escape()
  expect(dialog.isOpen).toBe(false)
})

test('after ten seconds without an answer the cross closes a dialog, and nothing else does', async () => {
  const { dialog } = openPage()
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  dialog.open(ConfirmCard, { title: '', confirmText: '', goal: 'ask', action: () => new Promise(() => {}) })
  await press('ask-submit-button')
  vi.advanceTimersByTime(10_000)
  vi.useRealTimers()
  await escape()
  expect(dialog.isOpen).toBe(true)
  await press('ask-close-button')
  expect(dialog.isOpen).toBe(false)
})

test('a question stays after a failure, and its late success does not close the next dialog', async () => {
  let finish!: () => void
  const action = vi
    .fn<() => Promise<unknown>>()
    .mockRejectedValueOnce(new Error('refused'))
    .mockReturnValueOnce(new Promise<void>((end) => (finish = end)))
    .mockResolvedValue(undefined)
  const { dialog } = openPage()
  const ask = () => dialog.open(ConfirmCard, { title: '', confirmText: '', goal: 'ask', action })
  ask()
  await press('ask-submit-button')
  await press('ask-submit-button')
  ask()
  await flushPromises()
  finish()
  await flushPromises()
  expect(dialog.isOpen).toBe(true)
  await press('ask-submit-button')
  expect(dialog.isOpen).toBe(false)
})

test.each([false, true])('a question begins at its button, unless that destroys: %s', async (danger) => {
  openPage().dialog.open(ConfirmCard, { title: '', confirmText: '', goal: 'ask', danger, action: async () => {} })
  await flushPromises()
  expect(document.querySelector('[st=ask-submit-button]')!.matches('[autofocus]')).toBe(!danger)
})

test('nothing covers the page when the script is missing or the owner is in the background', async () => {
  const { dialog, isShown } = openPage()
  dialog.open(
    defineAsyncComponent(() => Promise.reject(new Error('Failed to fetch dynamically imported module'))),
    {},
  )
  await flushPromises()
  expect(dialog.isOpen).toBe(false)

  dialog.open(DialogCard, { title: '' })
  isShown.value = false
  await flushPromises()
  expect(dialog.isOpen).toBe(false)
  dialog.open(DialogCard, { title: '' })
  expect(dialog.isOpen).toBe(false)
})

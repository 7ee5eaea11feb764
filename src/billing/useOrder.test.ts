import { flushPromises, mount } from '@vue/test-utils'
import { beforeEach, describe, expect, test, vi } from 'vitest'
import { defineComponent, onUnmounted, reactive, ref, type Ref } from 'vue'
import {
  createAbortError,
  createNamedError,
  ForbiddenRequestError,
  NetworkRequestError,
  RequestError,
} from '@/core/errors/errors'
import { clearStorage } from '@/core/storage/storage'
import { isPageLoading } from '@/shell/routing/loading'
import { showNotification } from '@/uikit/feedback/notifications'
import { sleep } from '@/uikit/utilities'
import { useOrder, type Order } from './useOrder'
import { usePayment } from './usePayment'

const { dialogs, leavings, loadBalance, reloadCustomer, session } = vi.hoisted(() => ({
  session: { account: 'demo' },
  dialogs: [] as { behavior: object; onPaid(): void; onClosed(): void }[],
  leavings: [] as (() => void)[],
  loadBalance: vi.fn(async () => {}),
  reloadCustomer: vi.fn(),
}))
vi.mock('@/uikit/feedback/notifications', { spy: true })
vi.mock('@/session/topicStore', () => ({
  onCustomerLeft: (left: () => void) => (leavings.push(left), () => void leavings.splice(leavings.indexOf(left), 1)),
}))
vi.mock('@/session/auth', () => ({ useAuthStore: () => ({ getPageAccount: () => session.account }) }))
vi.mock('@/session/customer', () => ({ useCustomerStore: () => ({ loadBalance, reloadCustomer }) }))
vi.mock('./PaymentDialog.vue', () => ({
  default: {
    props: ['behavior', 'isRefilling', 'onPaid', 'onClosed'],
    setup(props: (typeof dialogs)[number]) {
      dialogs.push(props)
      onUnmounted(() => dialogs.splice(dialogs.indexOf(props), 1))
      return () => null
    },
  },
}))
beforeEach(() => {
  vi.resetAllMocks()
  dialogs.length = leavings.length = 0
  localStorage.clear()
  window.dispatchEvent(new Event('keydown')) // whatever "reload" an earlier test has pressed
})
const switchAccount = async () => [...leavings].forEach((left) => left())

function onPage<Piece>(use: () => Piece) {
  let piece!: Piece
  const page = mount(defineComponent({ setup: () => ((piece = use()), () => null) }))
  return { piece, page }
}
const short = () => createNamedError({ code: 'INSUFFICIENT_FUNDS' })
const toasts = () => vi.mocked(showNotification).mock.calls.map(([{ message }]) => message)

/** An order that has been refused for money and now waits in the payment dialog. */
async function refusedOrder(options: Partial<Order<object, unknown>> = {}) {
  const form = reactive({ price: 90, keys: [1] })
  const send = vi.fn().mockRejectedValueOnce(short())
  const accepted = vi.fn()
  const { piece: order, page } = onPage(() =>
    useOrder({
      request: () => ({ keys: form.keys }),
      price: () => form.price,
      reloadPrice: 'fixed',
      send,
      accepted,
      ...options,
    }),
  )
  const placed = order.place()
  await flushPromises()
  return { form, send, accepted, order, page, placed, dialog: dialogs[0]! }
}

test('two presses are one order, which stays locked even when what follows fails', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  const send = vi.fn()
  const accepted = () => Promise.reject(new Error('reload'))
  const { piece: order } = onPage(() =>
    useOrder({ before: async () => true, price: () => 90, reloadPrice: 'fixed', send, accepted }),
  )
  expect(await Promise.all([order.place(), order.place()])).toEqual([true, false])
  await order.place()
  expect(send).toHaveBeenCalledOnce()
  expect(order.isLocked).toBe(true)
  expect(toasts()).toEqual([expect.stringContaining('Заказ принят')])
})

test('another refusal is thrown on, also from a bare reply, and the customer may try again', async () => {
  const send = async () => ({ error: { code: 'INVALID_NAME' } })
  const { piece: order } = onPage(() => useOrder({ price: () => 90, reloadPrice: 'fixed', send }))
  await expect(order.place()).rejects.toMatchObject({ code: 'INVALID_NAME' })
  expect([order.isLocked, dialogs]).toEqual([false, []])
})

test('what was pressed for one account is not ordered for the next', async () => {
  const send = vi.fn()
  const { piece: order } = onPage(() =>
    useOrder({ before: () => switchAccount().then(() => true), price: () => 90, reloadPrice: 'fixed', send }),
  )
  expect(await order.place()).toBe(false)
  expect(send).not.toHaveBeenCalled()
})

describe('before it goes out, the price is read anew', () => {
  test.each<[string, (price: Ref<number | undefined>) => unknown, string]>([
    ['has risen', (price) => (price.value = 900), 'Цена изменилась'],
    ['is gone', (price) => (price.value = undefined), 'Не удалось узнать цену'],
    ['cannot be read', () => Promise.reject(new RequestError()), 'Не удалось узнать цену'],
    ['is not told in time', () => new Promise(() => {}), 'Не удалось узнать цену'],
  ])('and when it %s nothing is sent or given up', async (_, read, told) => {
    vi.useFakeTimers()
    const price = ref<number>()
    price.value = 90
    const [send, giveUp] = [vi.fn(), vi.fn()]
    const { piece: order } = onPage(() =>
      useOrder({ price: () => ({ now: 0, day: price.value }), reloadPrice: async () => read(price), giveUp, send }),
    )
    const placed = order.place()
    await vi.runAllTimersAsync()
    expect([await placed, order.isLocked, toasts()]).toEqual([false, false, [expect.stringContaining(told)]])
    expect([...send.mock.calls, ...giveUp.mock.calls]).toEqual([])
    vi.useRealTimers()
  })

  test.each([
    ['another price', 900, 0],
    ['no reply', 90, 1],
  ])('and the second half of a double click orders nothing where the first has brought %s', async (_, newest, sent) => {
    const price = ref(90)
    const send = vi.fn().mockRejectedValueOnce(new RequestError())
    const { piece: order } = onPage(() =>
      useOrder({ price: () => price.value, reloadPrice: async () => (price.value = newest), send }),
    )
    const button = document.body.appendChild(document.createElement('button'))
    button.addEventListener('click', () => void order.place().catch(() => {}))
    async function press() {
      button.click()
      await flushPromises()
    }
    await press()
    await press()
    expect(send).toHaveBeenCalledTimes(sent)
    await sleep(500)
    await press()
    expect(send).toHaveBeenCalledTimes(sent + 1)
  })

  test('and on a slow line the order waits for it', async () => {
    vi.useFakeTimers()
    const send = vi.fn()
    const { piece: order } = onPage(() => useOrder({ price: () => 90, reloadPrice: () => sleep(25_000), send }))
    const placed = order.place()
    await vi.runAllTimersAsync()
    expect([await placed, send.mock.calls.length, toasts()]).toEqual([true, 1, []])
    vi.useRealTimers()
  })

  test('and who leaves while the order is put together has ordered nothing', async () => {
    const send = vi.fn()
    const leave = () => switchAccount()
    const { piece: order } = onPage(() => useOrder({ request: leave, price: () => 90, reloadPrice: 'fixed', send }))
    expect(await order.place()).toBe(false)
    expect(send).not.toHaveBeenCalled()
  })
})

test('after the payment the refused request goes out once, as it was', async () => {
  const { form, send, accepted, order, placed, dialog } = await refusedOrder()
  expect([order.isLocked, dialog.behavior]).toEqual([true, { service: { neededBalance: 90 } }])
  form.keys.push(2)
  dialog.onPaid()
  dialog.onPaid()
  dialog.onClosed() // too late: it is paid
  expect(await placed).toBe(true)
  expect(send.mock.calls.map(([request]) => request)).toEqual([{ keys: [1] }, { keys: [1] }])
  expect(accepted).toHaveBeenCalledOnce()
})

test('refused again, it says that the payment was made and asks for no second one', async () => {
  const { send, order, placed, dialog } = await refusedOrder()
  send.mockRejectedValue(short())
  dialog.onPaid()
  expect([await placed, order.isLocked, dialogs]).toEqual([false, false, []])
  expect(toasts()).toEqual([expect.stringContaining('Платеж выполнен')])
})

function afterFirstTime(act: () => unknown) {
  let times = 0
  return async () => times++ && act()
}

type Refused = Awaited<ReturnType<typeof refusedOrder>>
test.each<[string, (refused: Refused) => unknown, Partial<Order<object, unknown>>?]>([
  ['the dialog is closed', ({ dialog }) => dialog.onClosed()],
  ['the price has changed', ({ dialog, form }) => (form.price++, dialog.onPaid())],
  ['the page goes while the balance is read', ({ dialog, page }) => (dialog.onPaid(), page.unmount())],
  [
    'the account is switched while the price is read',
    ({ dialog }) => dialog.onPaid(),
    { reloadPrice: afterFirstTime(switchAccount) },
  ],
  [
    'the laptop was closed on the payment for hours',
    ({ dialog }) => (vi.spyOn(Date, 'now').mockReturnValue(Date.now() + 8 * 3_600_000), dialog.onPaid()),
  ],
  ['only a press may charge', ({ dialog }) => dialog.onPaid(), { pressAgain: true }],
])('nothing is sent again when %s', async (_, happen, options) => {
  const refused = await refusedOrder(options)
  happen(refused)
  expect([await refused.placed, refused.order.isLocked, dialogs]).toEqual([false, false, []])
  expect(refused.send).toHaveBeenCalledOnce()
})

test('a newer payment gets a dialog of its own, which the end of the older one does not touch', async () => {
  const { piece: payment } = onPage(usePayment)
  const older = payment.open({ service: { cost: 90 } })
  dialogs[0]!.onPaid()
  const ended = vi.fn()
  void payment.open({ service: { cost: 20 } }).then(ended)
  await flushPromises()
  expect(await older).toBe(false)
  expect(dialogs.map(({ behavior }) => behavior)).toEqual([{ service: { cost: 20 } }])
  expect(ended).not.toHaveBeenCalled()
})

test('who has left an order that stays silent is told of it once before the next one, also after a new sign-in', async () => {
  const send = vi.fn(() => new Promise(() => {}))
  const open = () => onPage(() => useOrder({ price: () => 90, reloadPrice: 'fixed', send }))
  const { piece: silent, page } = open()
  void silent.place()
  await flushPromises()
  page.unmount()
  await clearStorage()
  session.account = 'another'
  void open().piece.place()
  await flushPromises()
  expect(send).toHaveBeenCalledTimes(2)
  session.account = 'demo'
  const { piece: next } = open()
  expect([await next.place(), toasts()]).toEqual([false, [expect.stringContaining('Прошлый заказ')]])
  void next.place()
  await flushPromises()
  expect(send).toHaveBeenCalledTimes(3)
})

test('after a lost reply the same form may try again, and one that is opened anew is told of it first', async () => {
  const send = vi.fn().mockRejectedValue(new NetworkRequestError())
  const open = () => onPage(() => useOrder({ price: () => 90, reloadPrice: 'fixed', send }))
  const { piece: order, page } = open()
  for (let tries = 0; tries < 2; tries++) await expect(order.place()).rejects.toThrow()
  expect(loadBalance).toHaveBeenCalledTimes(2) // he is told to look at it
  page.unmount()
  expect([await open().piece.place(), toasts()]).toEqual([false, [expect.stringContaining('Прошлый заказ')]])
  expect(send).toHaveBeenCalledTimes(2)
})

test('an order that is accepted while the next page loads is told of, and does not call the customer back', async () => {
  let answer = () => {}
  const send = () => new Promise<void>((resolve) => (answer = resolve))
  const accepted = vi.fn()
  const { piece: order, page } = onPage(() => useOrder({ price: () => 90, reloadPrice: 'fixed', send, accepted }))
  const placed = order.place()
  await flushPromises()
  isPageLoading.value = true
  answer()
  await flushPromises()
  page.unmount()
  isPageLoading.value = false
  expect([await placed, toasts()]).toEqual([true, [expect.stringContaining('Запрос с прошлой страницы принят')]])
  expect(accepted).not.toHaveBeenCalled()
})

const notesOf = (name: string) => Object.keys(localStorage).filter((key) => key.startsWith(`page-note_${name}`))

test.each<[string, Error | undefined, number]>([
  ['accepted after a press of "reload" stays noted', undefined, 1],
  ['answered after a sign-out stays noted', createAbortError(), 1],
  ['failed by a reload stays noted, however long the old page remains', new NetworkRequestError(), 1],
  ['refused because the session had ended is no longer noted', new ForbiddenRequestError(), 0],
  ['refused in words of its own is no longer noted', createNamedError({ code: 'balance' }), 0],
])('an order that is %s', async (_, error, left) => {
  vi.useFakeTimers()
  let answer = () => {}
  const send = () => new Promise<void>((accept, refuse) => (answer = () => (error ? refuse(error) : accept())))
  const { piece: order } = onPage(() => useOrder({ price: () => 90, reloadPrice: 'fixed', send }))
  if (!error) window.dispatchEvent(new Event('beforeunload'))
  const placed = order.place().catch(() => {})
  await vi.advanceTimersByTimeAsync(0)
  expect(notesOf('order')).toHaveLength(1)
  answer()
  await placed
  await vi.advanceTimersByTimeAsync(20_000)
  expect(notesOf('order')).toHaveLength(left)
  vi.useRealTimers()
})

test('a session that ends under the payment dialog leaves word of the order for the next sign-in', async () => {
  const { placed, page } = await refusedOrder()
  await switchAccount()
  page.unmount()
  expect([await placed, notesOf('payment').length]).toEqual([false, 1])

  const next = await refusedOrder()
  next.dialog.onClosed()
  expect([await next.placed, notesOf('payment').length]).toEqual([false, 0])
})

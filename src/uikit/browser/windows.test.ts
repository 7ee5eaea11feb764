import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { showNotification } from '../feedback/notifications'
import { openWindowFor, submitHiddenForm, type Destination } from './windows'

vi.mock('../feedback/notifications')

const createWindow = () => ({
  closed: false,
  close: vi.fn(),
  location: { replace: vi.fn() },
  document: document.implementation.createHTMLDocument(),
})
let opened: ReturnType<typeof createWindow>
let posted: HTMLFormElement[]
const open = vi.fn()

beforeEach(() => {
  opened = createWindow()
  posted = []
  open.mockReset().mockReturnValue(opened)
  vi.spyOn(window, 'open').mockImplementation(open)
  vi.spyOn(HTMLFormElement.prototype, 'submit').mockImplementation(function (this: HTMLFormElement) {
    posted.push(this)
  })
})
afterEach(() => vi.restoreAllMocks())

test('the window opens within the click; its address keeps query and fragment', async () => {
  const arrival = openWindowFor(async () => ({ address: 'https://bank.example/pay?shop=1#card', fields: { id: 5 } }))
  expect(open).toHaveBeenCalledOnce()
  expect(await arrival).toBe(true)
  expect(opened.location.replace).toHaveBeenCalledWith('https://bank.example/pay?shop=1&id=5#card')
  expect(opened.close).not.toHaveBeenCalled()
})

test('a form is posted into the window by its name', async () => {
  await openWindowFor(async () => ({ address: 'https://bank.example/pay', method: 'POST', fields: { id: 5 } }))
  expect(posted.map((form) => [form.target, form.querySelector('input')!.value])).toEqual([
    [open.mock.calls[0]![1], '5'],
  ])
})

test.each<[string, () => Promise<Destination | undefined>]>([
  ['nothing follows', async () => undefined],
  ['the request fails', () => Promise.reject(new Error('down'))],
  ['a script is to be opened', async () => ({ address: 'javascript:alert(1)' })],
  ['a script is to be posted to', async () => ({ address: 'javascript:alert(1)', method: 'POST' })],
])('the window closes when %s', async (_, find) => {
  expect(await openWindowFor(find).catch(() => false)).toBe(false)
  expect(opened.close).toHaveBeenCalled()
  expect([...posted, ...opened.location.replace.mock.calls]).toEqual([])
})

test('whoever closes the window may wait no longer', async () => {
  const arrival = openWindowFor(() => new Promise(() => {}), { mayGiveUp: true })
  opened.closed = true
  expect(await arrival).toBe(false)
})

test('a blocked window is told of, and nothing is requested', async () => {
  open.mockReturnValue(null)
  const find = vi.fn()
  expect(await openWindowFor(find)).toBe(false)
  expect(find).not.toHaveBeenCalled()
  expect(showNotification).toHaveBeenCalledOnce()
})

test('the page itself is not sent to a script either', () => {
  expect(() => submitHiddenForm('javascript:alert(1)', 'POST', {})).toThrow()
  expect(posted).toEqual([])
})

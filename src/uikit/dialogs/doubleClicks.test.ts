import { beforeAll, beforeEach, expect, test, vi } from 'vitest'
import { rest, watchPresses } from './doubleClicks'

const press = vi.fn<(name: string) => void>()
let clock = 1e9

beforeAll(watchPresses)
beforeAll(() => addEventListener('click', ({ target }) => press((target as Element).textContent)))
beforeEach(() => {
  clock += 10_000
  press.mockClear()
  document.body.innerHTML = '<button>Next</button>'
})

const button = (nth = 0) => document.querySelectorAll('button')[nth]!
/** By a mouse or a finger; with `detail` 0 by a key or without a device. */
function click(after: number, { target = button() as Element, detail = 1, x = 9, by = 'touch' } = {}) {
  const event = new MouseEvent('click', { detail, clientX: detail && x, bubbles: true, cancelable: true })
  Object.defineProperties(event, { timeStamp: { value: (clock += after) }, pointerType: { value: by } })
  target.dispatchEvent(event)
}
const pressed = () => press.mock.calls.flat()

test.each([
  { place: 'a new button', show: () => (document.body.innerHTML = '<button>Order</button>'), detail: 1 },
  { place: 'the pressed one', show: () => (button().textContent = 'Order'), detail: 1 },
  { place: 'the pressed one, by Enter', show: () => (button().textContent = 'Order'), detail: 0 },
])('the second half of a double press orders nothing: $place', ({ show, detail }) => {
  click(0, { detail })
  show()
  click(200, { detail })
  click(200, { detail })
  expect(pressed()).toEqual(['Next'])
  click(200, { detail }) // who goes on pressing has seen it by now
  expect(pressed()).toEqual(['Next', 'Order'])
})

test('the second half of a double press chooses nothing in what it has just opened', () => {
  const choice = '<label><input type="checkbox"></label>'
  click(0)
  document.body.innerHTML = choice
  const box = () => document.querySelector('input')!
  click(300, { target: box() })
  expect(box().checked).toBe(false)
  click(300, { target: box() })
  expect(box().checked).toBe(true)
  click(100, { target: box() }) // it stood there already
  expect(box().checked).toBe(false)
})

test('a double press whose second half slips does not close the dialog that it has opened', () => {
  click(0, { by: 'mouse' })
  document.body.innerHTML = '<div class="v-dialog"><div class="v-overlay__scrim">beside</div></div>'
  const target = document.querySelector('.v-overlay__scrim')!
  click(200, { by: 'mouse', target, x: 15 })
  expect(pressed()).toEqual(['Next'])
  click(400, { by: 'mouse', target, x: 15 })
  expect(pressed()).toEqual(['Next', 'beside'])
})

test('quick presses count that are meant for what they meet', () => {
  document.body.innerHTML =
    '<button aria-label="Close">1</button><button aria-label="Close">2</button><button>+</button>'
  click(0)
  button().remove() // the next toast slides up
  click(100)
  click(100, { target: button(1), x: 50 })
  click(100, { target: button(1), x: 50 })
  click(100, { detail: 0 })
  expect(pressed()).toEqual(['1', '2', '+', '+', '2'])
})

test('what a press has brought is read before the next one counts', () => {
  vi.useFakeTimers()
  click(0)
  rest(button())
  click(600)
  click(0, { detail: 0 })
  expect(pressed()).toEqual(['Next'])
  vi.advanceTimersByTime(500)
  click(0)
  expect(pressed()).toEqual(['Next', 'Next'])
  vi.useRealTimers()
})

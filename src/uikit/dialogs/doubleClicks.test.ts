import { beforeAll, beforeEach, expect, test, vi } from 'vitest'
import { answerPress, watchPresses } from './doubleClicks'

const order = vi.fn()
let clock = 1e9

beforeAll(watchPresses)
beforeAll(() => void vi.spyOn(performance, 'now').mockImplementation(() => clock))
beforeEach(() => {
  clock += 10_000
  order.mockClear()
  document.body.innerHTML = '<button id="next">Next</button>'
})

/** The next step takes the place of the pressed button, under the finger and under the focus, or is that very button. */
function showNextStep(isSameButton = false) {
  if (isSameButton) {
    button().textContent = 'Order'
    return button().addEventListener('click', order)
  }
  document.body.innerHTML = '<button id="order">Order</button>'
  button().addEventListener('click', order)
  button().focus()
}
const button = () => document.querySelector('button')!

function send(event: Event, after = 0, target: Element = button()) {
  Object.defineProperty(event, 'timeStamp', { value: (clock += after) })
  return target.dispatchEvent(event)
}
const click = (pointerType: string, detail: number, after: number) => {
  send(new PointerEvent('pointerdown', { pointerType, clientX: 9, bubbles: true }), after)
  send(new MouseEvent('mousedown', { detail, bubbles: true }))
  send(new MouseEvent('click', { detail, bubbles: true }))
}
const key = (name: string, after: number) => {
  const isLetThrough = send(new KeyboardEvent('keydown', { key: name, bubbles: true, cancelable: true }), after)
  if (isLetThrough && name === 'Enter') button().click()
}

const presses: Record<string, (nth: number, after: number) => void> = {
  'a mouse': (nth, after) => click('mouse', after < 500 ? nth : 1, after),
  'a finger': (_, after) => click('touch', 1, after),
  Enter: (_, after) => key('Enter', after),
}
const cases = Object.entries(presses).flatMap(([by, press]) => [
  { by, press, place: 'a new button', isSame: false },
  { by, press, place: 'the pressed one', isSame: true },
])
test.each(cases)('the second half of a double press by $by orders nothing: $place', ({ press, isSame }) => {
  press(1, 0)
  showNextStep(isSame)
  press(2, 200)
  expect(order).not.toHaveBeenCalled()
  press(1, 1000)
  press(2, 200)
  expect(order).toHaveBeenCalledTimes(2) // meant for this very button: to be sent once is its own affair
})

test.each(Object.entries(presses))('what %s has brought is read before the second half agrees to it', (_, press) => {
  button().addEventListener('click', order)
  press(1, 0)
  answerPress(button())
  press(2, 250)
  expect(order).toHaveBeenCalledOnce()
  press(3, 250)
  press(4, 250) // who never pauses gets through all the same
  expect(order).toHaveBeenCalledTimes(2)
  answerPress(document.body) // what was pressed before has failed
  press(5, 250)
  expect(order).toHaveBeenCalledTimes(3)
})

test('who kept tapping while he waited has not read the answer either', () => {
  button().addEventListener('click', order)
  click('touch', 1, 0)
  send(new PointerEvent('pointerdown', { pointerType: 'touch', bubbles: true }), 500, document.body) // all is inert
  answerPress(button())
  click('touch', 1, 400)
  expect(order).toHaveBeenCalledOnce()
  click('touch', 1, 400)
  expect(order).toHaveBeenCalledTimes(2)
})

test('who has typed or moved the focus means the next Enter', () => {
  key('Enter', 0)
  showNextStep()
  key('Tab', 100)
  key('Enter', 100)
  expect(order).toHaveBeenCalledOnce()
})

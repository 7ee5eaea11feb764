import { expect, test, vi } from 'vitest'
import { lockPageScroll } from '@/uikit/dialogs/pageLock'
import { guardTouchScroll } from './touchScrollGuard'

document.body.innerHTML = `
  <p id="page"></p>
  <div class="v-menu"><ul class="v-list"><li id="entry"></li></ul></div>
  <div class="v-overlay__content"><h2 id="title"></h2><div id="list" style="overflow-y: auto"><i id="item"></i></div></div>`
const list = document.getElementById('list')!
Object.defineProperties(list, { clientHeight: { value: 100 }, scrollHeight: { value: 300 } })
guardTouchScroll()

function touch(type: string, target: string, y: number) {
  const touches = [{ clientX: 0, clientY: y }]
  const event = Object.assign(new Event(type, { bubbles: true, cancelable: true }), { touches })
  document.getElementById(target)!.dispatchEvent(event)
  return event.defaultPrevented
}
const isHeld = (target: string, down: boolean) => {
  touch('touchstart', target, 50)
  return touch('touchmove', target, down ? 60 : 40)
}

test('under an open menu or dialog the page stands still, and the dialog’s own list scrolls', () => {
  expect([isHeld('page', true), isHeld('entry', true)]).toEqual([false, true])
  lockPageScroll()
  expect([isHeld('page', true), isHeld('title', false)]).toEqual([true, true])
  const held = [0, 80, 200].map((top) => {
    list.scrollTop = top
    return [isHeld('item', true), isHeld('item', false)]
  })
  expect(held).toEqual([
    [true, false],
    [false, false],
    [false, true],
  ])
})

test('under a dialog of which only a part is in sight, as above the keyboard, the rest comes by finger', () => {
  lockPageScroll()
  Object.defineProperty(document.documentElement, 'clientHeight', { value: 800 })
  const held = [0, 200, 400].map((offsetTop) => {
    vi.stubGlobal('visualViewport', { offsetTop, height: 400 })
    return [isHeld('title', true), isHeld('title', false)]
  })
  expect(held).toEqual([
    [true, false],
    [false, false],
    [false, true],
  ])
})

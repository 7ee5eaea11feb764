import { mount } from '@vue/test-utils'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { h, withDirectives } from 'vue'
import { vClickOutside, type ClickOutsideValue } from './clickOutside'
import { vRipple } from './ripple'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

test('a click outside begins and ends outside', () => {
  const outside = document.body.appendChild(document.createElement('p'))
  const friend = document.body.appendChild(document.createElement('i'))
  const handler = vi.fn()
  let allows = true
  const value: ClickOutsideValue = { handler, include: () => [friend], closeConditional: () => allows }
  const box = mount(() => withDirectives(h('div'), [[vClickOutside, value]]), { attachTo: document.body })
  const click = (from: Element, to: Element) => {
    from.dispatchEvent(new MouseEvent('mousedown', { bubbles: true }))
    to.dispatchEvent(new MouseEvent('click', { bubbles: true }))
    vi.runAllTimers()
    return handler.mock.calls.splice(0).length
  }
  expect(click(outside, outside)).toBe(1)
  expect(click(box.element, outside)).toBe(0)
  expect(click(outside, box.element)).toBe(0)
  expect(click(friend, friend)).toBe(0)
  allows = false
  expect(click(outside, outside)).toBe(0)
  allows = true
  box.unmount()
  expect(click(outside, outside)).toBe(0)
})

test('a wave stays as long as it can be seen, and leaves the element as it was', async () => {
  const button = mount(() => withDirectives(h('button', { style: 'position: static' }), [[vRipple]]), {
    attachTo: document.body,
  })
  const waves = () => button.findAll('.zui-ripple__animation').length
  await button.trigger('pointerdown', { pointerType: 'mouse', button: 2 })
  expect(waves()).toBe(0)
  await button.trigger('keydown', { key: 'Enter' })
  await button.trigger('keydown', { key: 'Enter', repeat: true })
  expect(waves()).toBe(1)
  expect(button.element.style.position).toBe('relative')
  await button.trigger('keyup')
  vi.advanceTimersByTime(540)
  expect(waves()).toBe(1)
  vi.advanceTimersByTime(20)
  expect(waves()).toBe(0)
  expect(button.element.style.position).toBe('')
})

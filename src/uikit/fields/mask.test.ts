import { mount } from '@vue/test-utils'
import { expect, test } from 'vitest'
import { ipv4Mask, vMask } from './mask'

/** As a browser does it: the mask may refuse or change what is about to be inserted. */
function insert(input: HTMLInputElement, data: string, inputType = 'insertText') {
  const event = new InputEvent('beforeinput', { data, inputType, cancelable: true, bubbles: true })
  if (input.dispatchEvent(event)) input.setRangeText(data, input.selectionStart!, input.selectionEnd!, 'end')
  input.dispatchEvent(new InputEvent('input', { data, inputType, bubbles: true }))
}

function openField() {
  const template = '<label v-mask="ipv4Mask">Address <input /></label>'
  const wrapper = mount({ template, directives: { mask: vMask }, setup: () => ({ ipv4Mask }) }, { attachTo: 'body' })
  const input = wrapper.find('input').element
  input.focus()
  return input
}

test.each([
  ['19216811', '192.168.11'],
  ['1.2', '1.2'],
  ['10.0.0.5', '10.0.0.5'],
  ['1.0', '1.0.'],
  ['1.2.3.0', '1.2.3.0'],
  ['127001', '127.0.0.1'],
  ['0', '0'],
  ['300', '255'],
  ['1.2.3.1234', '1.2.3.123'],
  ['1.2.3.4.5', '1.2.3.45'],
])('typing %s gives %s', (keys, address) => {
  const input = openField()
  for (const key of keys) insert(input, key)
  expect(input.value).toBe(address)
})

test.each([
  ['010.001.1.1', '10.1.1.1'],
  [' 192.168.1.1/24', '192.168.1.1'],
])('pasting "%s" gives %s', (text, address) => {
  const input = openField()
  insert(input, text, 'insertFromPaste')
  expect([input.value, input.selectionStart]).toEqual([address, address.length])
})

test('what is typed in the middle replaces what stands there', () => {
  const input = openField()
  insert(input, '192.168.10.1', 'insertFromPaste')
  input.setSelectionRange(0, 0)
  for (const key of '10.20.0') insert(input, key)
  expect(input.value).toBe('10.20.0.1')
})

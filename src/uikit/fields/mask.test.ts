import { mount } from '@vue/test-utils'
import { expect, test } from 'vitest'
import { dateMask, ipv4Mask, subnetMask, vMask } from './mask'

/** As a browser does it: the mask may refuse or change what is about to be inserted. */
function insert(input: HTMLInputElement, data: string, inputType = 'insertText') {
  const event = new InputEvent('beforeinput', { data, inputType, cancelable: true, bubbles: true })
  if (input.dispatchEvent(event)) input.setRangeText(data, input.selectionStart!, input.selectionEnd!, 'end')
  input.dispatchEvent(new InputEvent('input', { data, inputType, bubbles: true }))
}

function backspace(input: HTMLInputElement) {
  const inputType = 'deleteContentBackward'
  const caret = input.selectionEnd!
  if (input.dispatchEvent(new InputEvent('beforeinput', { inputType, cancelable: true, bubbles: true })))
    input.setRangeText('', Math.max(caret - 1, 0), caret, 'end')
  input.dispatchEvent(new InputEvent('input', { inputType, bubbles: true }))
}

function openField(mask = ipv4Mask) {
  const template = '<label v-mask="mask">Address <input /></label>'
  const wrapper = mount({ template, directives: { mask: vMask }, setup: () => ({ mask }) }, { attachTo: 'body' })
  const input = wrapper.find('input').element
  input.focus()
  return input
}

test.each([
  ['19216811', '192.168.11'],
  ['1.2', '1.2'],
  ['10.0.0.5', '10.0.0.5'],
  ['95,213,4,17', '95.213.4.17'],
  ['10ю111ю12/13', '10.111.12.13'],
  ['1.0', '1.0.'],
  ['1.2.3.0', '1.2.3.0'],
  ['127001', '127.0.0.1'],
  ['0', '0'],
  ['300', '300'],
  ['1.2.3.1234', '1.2.3.123'],
  ['1.2.3.4.5', '1.2.3.45'],
])('typing %s gives %s', (keys, address) => {
  const input = openField()
  for (const key of keys) insert(input, key)
  expect(input.value).toBe(address)
})

test.each([
  ['010.001.1.1', '10.1.1.1'],
  ['\u200E 192.168.1.1/24', '192.168.1.1'],
])('pasting "%s" gives %s', (text, address) => {
  const input = openField()
  insert(input, text, 'insertFromPaste')
  expect([input.value, input.selectionStart]).toEqual([address, address.length])
})

test.each([
  ['10.16.', 16, '10.16.5.9'],
  ['10.16.0.4', 16, '10.16.12.34'],
  ['10.16.0.4', 16, '10.0.0.5'],
  ['10.16.0.4', 16, '192.168.1.5'],
  ['192.168.7.', 24, '192.168.7.192'],
  ['192.168.0.', 24, '192.168.0.7'],
])('in a field that holds %s of a /%s, a whole typed %s is what it holds', (shown, prefixLength, address) => {
  const type = (input: HTMLInputElement) => [...address].forEach((key) => insert(input, key))
  const selectAll = (input: HTMLInputElement) => input.setSelectionRange(0, input.value.length)
  const [field, emptied, pasted] = [0, 1, 2].map(() => openField(subnetMask(shown, prefixLength, 3)))
  insert(field!, shown, 'insertFromPaste')
  selectAll(field!)
  type(field!)
  expect(field!.value).toBe(address)

  insert(pasted!, shown, 'insertFromPaste')
  insert(pasted!, `${address} `, 'insertFromPaste')
  expect(pasted!.value).toBe(address)

  const shared = shown
    .split('.')
    .slice(0, prefixLength / 8)
    .join('.')
  if (!address.startsWith(shared)) return
  insert(emptied!, shown, 'insertFromPaste')
  emptied!.focus()
  for (let presses = 0; presses < 12; presses++) backspace(emptied!)
  type(emptied!)
  expect(emptied!.value).toBe(address)
})

test('the numbers that a network shares are not typed over one by one', () => {
  const input = openField(subnetMask('10.16.0.0'))
  insert(input, '10.16.0.4', 'insertFromPaste')
  input.setSelectionRange(1, 1)
  insert(input, '9')
  expect(input.value).toBe('10.16.0.4')
  input.setSelectionRange(0, 0)
  for (const key of '10.16.5.78') insert(input, key)
  expect(input.value).toBe('10.16.5.78')
})

test('what is typed in the middle replaces what stands there', () => {
  const input = openField()
  insert(input, '192.168.10.1', 'insertFromPaste')
  input.setSelectionRange(0, 0)
  for (const key of '10.20.0') insert(input, key)
  expect(input.value).toBe('10.20.0.1')
})

test.each([
  ['01022003', '01.02.2003'],
  ['9.12.2010', '09.12.2010'],
  ['1/2/2003', '01.02.2003'],
  ['01.02.2003', '01.02.2003'],
])('a day typed as %s is %s', (keys, day) => {
  const input = openField(dateMask)
  for (const key of keys) insert(input, key)
  expect(input.value).toBe(day)
})

test.each([
  ['2003-02-01', '01.02.2003'],
  ['2003-02-01T00:00:00Z', '01.02.2003'],
  ['\u200E1.2.2003', '01.02.2003'],
  ['01022003', '01.02.2003'],
])('a day pasted as "%s" is %s', (text, day) => {
  const input = openField(dateMask)
  insert(input, '5')
  input.select()
  insert(input, text, 'insertFromPaste')
  expect(input.value).toBe(day)
})

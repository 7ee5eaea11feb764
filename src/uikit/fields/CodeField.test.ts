import { mount } from '@vue/test-utils'
import { expect, test } from 'vitest'
import CodeField from './CodeField.vue'

test.each([
  ['the last digit', '12345', '6', '123456'],
  ['a code pasted behind a wrong one', '000000', 'Code: 123 456', '123456'],
  ['a code pasted behind half of one', '00', '123456', '123456'],
  ['a digit typed behind a wrong code', '000000', '1', '1'],
  ['too many digits', '', '12345678', '123456'],
])('%s', async (_, standing, added, code) => {
  const field = mount(CodeField, { props: { length: 6, label: 'Code', modelValue: standing } })
  await field.get('input').setValue(standing + added)
  expect(field.emitted('update:modelValue')).toEqual([[code]])
  expect(Boolean(field.emitted('complete'))).toBe(code.length === 6)
})

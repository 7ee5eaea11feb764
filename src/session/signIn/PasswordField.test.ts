import { mount } from '@vue/test-utils'
import { expect, test } from 'vitest'
import PasswordField from './PasswordField.vue'

test('a password is kept from the counter that records visits, also once it is shown and refused', async () => {
  const field = mount(PasswordField, { props: { label: 'Password', modelValue: 'secret' } })
  const isUnrecorded = () => field.get('input').classes('ym-disable-keys')
  expect(isUnrecorded()).toBe(true)
  await field.get('button').trigger('click')
  await field.setProps({ errorMessages: 'Wrong' } as object)
  expect(field.text()).toContain('Wrong')
  expect(isUnrecorded()).toBe(true)
})

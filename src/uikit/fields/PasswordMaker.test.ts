import { mount } from '@vue/test-utils'
import { expect, test } from 'vitest'
import PasswordMaker from './PasswordMaker.vue'

test('a made-up password can be copied after its form was sent, but not one that another has replaced', async () => {
  const maker = mount(PasswordMaker, {
    props: { modelValue: '', goal: '', 'onUpdate:modelValue': (modelValue) => maker.setProps({ modelValue }) },
  })
  const canCopy = async (modelValue: string) => {
    await maker.setProps({ modelValue })
    return maker.find('[aria-label="Скопировать созданный пароль"]').exists()
  }
  await maker.get('[aria-label="Сгенерировать пароль"]').trigger('click')
  expect([await canCopy(''), await canCopy('own'), await canCopy('')]).toEqual([true, false, false])
})

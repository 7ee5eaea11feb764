import { mount } from '@vue/test-utils'
import { expect, test } from 'vitest'
import { useNotifications } from '../feedback/notifications'
import PasswordMaker from './PasswordMaker.vue'
import { makePassword, offerPassword } from './passwords'

test('a made-up password can be copied after its form was sent, but not one that another has replaced', async () => {
  const maker = mount(PasswordMaker, {
    props: {
      modelValue: 'of the form',
      goal: '',
      'onUpdate:modelValue': (modelValue) => maker.setProps({ modelValue }),
    },
  })
  const canCopy = async (modelValue: string) => {
    await maker.setProps({ modelValue })
    return maker.find('[aria-label="Скопировать созданный пароль"]').exists()
  }
  expect(await canCopy('of the form')).toBe(true)
  await maker.get('[aria-label="Сгенерировать пароль"]').trigger('click')
  expect([await canCopy(''), await canCopy('own'), await canCopy('')]).toEqual([true, false, false])
})

test('after a dialog the newest made-up password is offered until it is copied, a typed one never', () => {
  const { notificationQueue } = useNotifications()
  const offers = () => notificationQueue.value.map(({ title }) => title)
  offerPassword('first', makePassword())
  const password = makePassword()
  offerPassword('second', password)
  offerPassword('third', 'typed')
  expect(offers()).toEqual(['second'])
  notificationQueue.value[0]!.onNotificationClick!()
  offerPassword('fourth', password)
  expect(offers()).toEqual(['second'])
})

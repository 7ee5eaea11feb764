import { enableAutoUnmount, flushPromises, mount } from '@vue/test-utils'
import { afterEach, expect, test } from 'vitest'
import { defineComponent, h, ref } from 'vue'
import { createVuetify } from 'vuetify'
import type { PersonPhone } from '@/service-definitions/domainPersons'
import { useForm } from '@/uikit/fields/useForm'
import DomainsPersonPhoneListInput from './DomainsPersonPhoneListInput.vue'
import { validatePhoneNumber } from './rules'

enableAutoUnmount(afterEach)

test('a given list is rewritten, typing is not, and a message stays with its row', async () => {
  const phones = ref<PersonPhone[]>([{ number: '8 (921) 555-01-10' }, { number: 'none' }])
  const Page = defineComponent(() => {
    const form = useForm(() => {})
    const list = { form, stPrefix: 'list', maxCount: 3, rules: [validatePhoneNumber] }
    const update = (next: PersonPhone[]) => (phones.value = next)
    return () =>
      h(
        'form',
        form.attrs,
        h(DomainsPersonPhoneListInput, { ...list, phones: phones.value, 'onUpdate:phones': update }),
      )
  })
  const page = mount(Page, { attachTo: document.body, global: { plugins: [createVuetify()] } })
  const numbers = () => phones.value.map(({ number }) => number)
  const press = (name: string) => page.get(`[aria-label^="${name}"]`).trigger('click')
  await flushPromises()
  expect(numbers()).toEqual(['+79215550110', ''])

  await page.findAll('input')[1]!.setValue('12-34')
  await press('Добавить')
  await page.findAll('input')[2]!.setValue('+7 921 5550111')
  expect(page.find('[aria-label^="Добавить"]').exists()).toBe(false)
  await page.trigger('submit')
  await flushPromises()
  await press('Удалить')
  await flushPromises()
  expect(numbers()).toEqual(['12-34', '+7 921 5550111'])
  expect(page.findAll('.v-input').map((row) => row.classes('v-input--error'))).toEqual([true, false])
})

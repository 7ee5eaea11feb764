import { mount } from '@vue/test-utils'
import { expect, test } from 'vitest'
import { createVuetify } from 'vuetify'
import { VTextField } from 'vuetify/components'
import NumberField from './NumberField.vue'

test('the text stands as typed, the model is what it means, and shows so once the field is left', async () => {
  const field = mount(NumberField, {
    props: { modelValue: 8080, fraction: 2, grouped: true },
    global: { plugins: [createVuetify()], components: { VTextField } },
  })
  const input = field.get('input')
  const shown = () => input.element.value.replace(/\s/g, '_')
  const last = () => field.emitted('update:modelValue')?.at(-1)
  expect(shown()).toBe('8_080')

  for (const [typed, number] of [
    ['1200,5', 1200.5],
    ['12x5', NaN],
    ['', undefined],
    ['1 200,50 ₽', 1200.5],
  ] as const) {
    await input.setValue(typed)
    expect([input.element.value, last()]).toEqual([typed, [number]])
    await field.setProps({ modelValue: number || undefined }) // an owner may keep nothing of what can't be read
    expect(input.element.value).toBe(typed)
  }
  await input.trigger('blur')
  expect(shown()).toBe('1_200,5')
  await field.setProps({ modelValue: 7 })
  expect(shown()).toBe('7')
})

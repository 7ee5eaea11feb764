import { enableAutoUnmount, flushPromises, mount, type DOMWrapper } from '@vue/test-utils'
import { afterEach, expect, test } from 'vitest'
import { createVuetify } from 'vuetify'
import AutoscalingDialog from './AutoscalingDialog.vue'

enableAutoUnmount(afterEach)

test('the dialog hands over its copy of the bounds, and only while they are in order', async () => {
  const dialog = mount(AutoscalingDialog, {
    props: { bounds: { min_nodes: 1, max_nodes: 3 }, limit: 10 },
    attachTo: document.body,
    global: { plugins: [createVuetify()] },
  })
  const [min, max] = dialog.findAll('input')
  async function save(field: DOMWrapper<HTMLInputElement>, value: string) {
    await field.setValue(value)
    await dialog.get('form').trigger('submit')
    await flushPromises()
    return dialog.emitted('save')
  }

  expect(await save(min, '5')).toBeUndefined()
  expect(dialog.text()).toContain('Минимум должен быть меньше максимума')
  expect(await save(max, '5')).toEqual([[{ min_nodes: 5, max_nodes: 5 }]])
})

import { flushPromises, mount } from '@vue/test-utils'
import { expect, test } from 'vitest'
import { defineComponent, h, ref } from 'vue'
import { createVuetify } from 'vuetify'
import ZrCheckboxBtn from './ZrCheckboxBtn.vue'
import { ZrDataIterator } from './ZrDataIterator'
import ZrDatePicker from './ZrDatePicker.vue'
import { ZrForm } from './ZrForm'
import ZrTextField from './ZrTextField.vue'

const global = { plugins: [createVuetify()] }
const atLeast = (length: number) => (value: unknown) => String(value ?? '').length >= length || `Under ${length}`

const openField = (props: object) => {
  const text = ref<string | null>('ab')
  const host = defineComponent(
    () => () =>
      h(ZrTextField, { ...props, modelValue: text.value, 'onUpdate:modelValue': (value) => (text.value = value) }),
  )
  const field = mount(host, { global })
  return { field, text, messages: () => field.findAll('.zui-input__message').map((message) => message.text()) }
}

test.each([
  ['silent until something is typed', {}, [], ['Under 3']],
  ['only on leaving', { validateOn: 'blur' }, [], []],
  ['at once', { validateOn: 'eager' }, ['Under 3'], ['Under 3']],
  ['as many as asked for', { maxErrors: 2 }, [], ['Under 3', 'Under 5']],
  ['with the page’s own message first', { errorMessages: 'Taken' }, ['Taken'], ['Taken']],
])('rules speak %s', async (_, props, before, after) => {
  const { field, messages } = openField({ rules: [atLeast(3), atLeast(5)], ...props })
  await flushPromises()
  expect(messages()).toEqual(before)
  await field.get('input').setValue('a')
  await flushPromises()
  expect(messages()).toEqual(after)
  await field.get('input').setValue('abcdef')
  await flushPromises()
  expect(messages()).toEqual('errorMessages' in props ? ['Taken'] : [])
})

test('clearing gives null; a hint shows with the focus only and makes way for an error', async () => {
  const { field, text, messages } = openField({ clearable: true, hint: 'Hint', rules: [atLeast(1)] })
  expect(messages()).toEqual([])
  await field.get('input').trigger('focus')
  expect(messages()).toEqual(['Hint'])
  await field.get('.zui-input__clear-button').trigger('click')
  await flushPromises()
  expect(text.value).toBeNull()
  expect(messages()).toEqual(['Under 1'])
  expect(field.find('.zui-input__clear-button').exists()).toBe(false)
})

test('a form answers its submission with the result and hands down that it is disabled', async () => {
  const results: boolean[] = []
  const onSubmit = (event: SubmitEvent & PromiseLike<{ valid: boolean }>) => {
    event.preventDefault()
    void event.then(({ valid }) => results.push(valid))
  }
  const form = mount(ZrForm, {
    global,
    props: { onSubmit } as object,
    slots: { default: () => h(ZrTextField, { rules: [atLeast(3)], modelValue: 'ab' }) },
  })
  await form.trigger('submit')
  await flushPromises()
  expect(results).toEqual([false])
  expect(form.get('input').attributes('aria-invalid')).toBe('true')
  await form.setProps({ disabled: true })
  expect(form.get('input').element.disabled).toBe(true)
})

test('checkboxes of one list add and take away their value, records by what they hold', async () => {
  const box = mount(ZrCheckboxBtn, { global, props: { modelValue: [{ id: 1 }], value: { id: 2 } } })
  await box.get('input').setValue(true)
  expect(box.emitted('update:modelValue')).toEqual([[[{ id: 1 }, { id: 2 }]]])
  await box.setProps({ modelValue: [{ id: 1 }, { id: 2 }, { id: 2 }] })
  await flushPromises()
  await box.get('input').setValue(false)
  expect(box.emitted('update:modelValue')?.[1]).toEqual([[{ id: 1 }]])
  await flushPromises()
  expect(box.get('input').element.checked).toBe(true) // the page has kept the old value

  await box.setProps({ readonly: true })
  await box.get('input').setValue(false)
  expect(box.emitted('update:modelValue')).toHaveLength(2)
})

interface Scope {
  items: { raw: { id: number } }[]
  groupedItems: { type: string; id?: string }[]
  pageCount: number
  page: number
  toggleSort(column: { key: string }): void
  toggleGroup(group: unknown): void
  setPage(page: number): void
}
const records = Array.from({ length: 12 }, (_, index) => ({
  id: index + 1,
  size: [10, 9, null][index % 3],
  status: ['active', 'blocked', 'new'][index % 3],
}))
function iterate(props: object) {
  let scope!: Scope
  const iterator = mount(ZrDataIterator, {
    global,
    props: { items: records, ...props } as object,
    slots: { footer: ((given: Scope) => void (scope = given)) as never },
  })
  return { iterator, scope: () => scope, ids: () => scope.items.map(({ raw }) => raw.id) }
}

test('12 records in 3 groups, 5 a page: three closed headers; with one open five entries in all', async () => {
  const { scope } = iterate({ groupBy: [{ key: 'status' }] })
  expect(scope().groupedItems.map(({ id }) => id)).toEqual([
    'root_status_active',
    'root_status_blocked',
    'root_status_new',
  ])
  scope().toggleGroup(scope().groupedItems[0])
  await flushPromises()
  expect(scope().groupedItems.map(({ type }) => type)).toEqual(['group', 'item', 'item', 'item', 'item'])
})

test('pages, sorting and search', async () => {
  expect(iterate({ itemsPerPage: 0 }).ids()).toHaveLength(12)
  const { iterator, scope, ids } = iterate({ itemsPerPage: 4 })
  for (const expected of [
    [3, 6, 9, 12],
    [1, 4, 7, 10],
    [1, 2, 3, 4],
  ]) {
    scope().toggleSort({ key: 'size' })
    await flushPromises()
    expect(ids()).toEqual(expected)
  }
  scope().setPage(3)
  await flushPromises()
  expect(ids()).toEqual([9, 10, 11, 12])
  await iterator.setProps({ search: 'blocked' } as object)
  await flushPromises()
  expect([scope().page, ids()]).toEqual([1, [2, 5, 8, 11]])
})

test('another year opens at a day that can be picked', async () => {
  const props = { modelValue: new Date(2026, 11, 16), max: new Date(2027, 0, 2) }
  const calendar = mount(ZrDatePicker, { global, props })
  await calendar.get('.zui-date-picker-controls__year-btn').trigger('click')
  await calendar.get('[data-current] + button').trigger('click')
  expect(calendar.get('[data-focused]').text()).toBe('2')
})

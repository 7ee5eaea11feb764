import { enableAutoUnmount, flushPromises, mount } from '@vue/test-utils'
import { afterEach, expect, test, vi } from 'vitest'
import { defineComponent, h, mergeProps, reactive } from 'vue'
import { createVuetify } from 'vuetify'
import { VTextField } from 'vuetify/components'
import { RefusalError } from '@/core/errors/refusals'
import type { Moment } from './formField'
import { useForm } from './useForm'

enableAutoUnmount(afterEach)

const longEnough = (text: string) => text.length > 2 || 'short'
const refusal = (field: string) => new RefusalError('TAKEN', { TAKEN: { text: 'taken', field } })

function openForm(initial: Record<string, string>, send: () => unknown = () => {}, moment?: Moment) {
  const values = reactive(initial)
  const names = reactive(Object.keys(initial))
  const errorHandler = vi.fn()
  const Page = defineComponent(() => {
    const form = useForm(send, { moment })
    const draw = (name: string) => {
      const model = { modelValue: values[name], 'onUpdate:modelValue': (text: string) => (values[name] = text) }
      const own = {
        key: name === 'passport' ? 'inn' : name,
        name,
        disabled: form.isSending,
        maxlength: name === 'code' ? 5 : undefined,
      }
      return h(VTextField, mergeProps(own, model, form.field(name, [longEnough])))
    }
    const button = () => h('button', { type: 'submit' })
    return () => h('main', h('form', form.attrs, [...names.map(draw), button()]))
  })
  const page = mount(Page, {
    attachTo: document.body,
    global: { plugins: [createVuetify()], config: { errorHandler } },
  })
  const input = (name: string) => page.get<HTMLInputElement>(`[name="${name}"]`)
  return {
    values,
    names,
    errorHandler,
    input,
    form: page.get('form'),
    submit: () => page.get('form').trigger('submit').then(flushPromises),
    messages: () =>
      Object.fromEntries(
        page
          .findAllComponents(VTextField)
          .filter((field) => field.classes('v-input--error'))
          .map((field) => [field.props('name'), field.props('errorMessages')]),
      ),
  }
}
const focused = () => document.activeElement?.getAttribute('name')

test('judges the fields that are on the page, and focuses the topmost wrong one', async () => {
  const send = vi.fn()
  const form = openForm({ right: 'abc', 'document.series': '', gone: '' }, send)
  form.values.late = ''
  form.names.splice(0, 3, 'right', 'late', 'document.series')
  await form.submit()
  expect(form.messages()).toEqual({ late: 'short', 'document.series': 'short' })
  expect(focused()).toBe('late')
  expect(send).not.toHaveBeenCalled()

  await form.input('late').setValue('abc')
  form.values['document.series'] = '1234' // filled in by the page
  await flushPromises()
  expect(form.messages()).toEqual({})
  await form.submit()
  expect(send).toHaveBeenCalledOnce()
})

test('what is too long is refused and never cut, unless it stood there before', async () => {
  const send = vi.fn()
  const form = openForm({ code: 'longer than five' }, send)
  expect(form.input('code').element.maxLength).toBe(-1)
  await form.input('code').setValue('longer than four')
  await form.submit()
  expect(send).toHaveBeenCalledOnce()
  await form.input('code').setValue('longer than before')
  await form.submit()
  expect(form.messages()).toEqual({ code: 'Максимум 5 символов' })
  expect(send).toHaveBeenCalledOnce()
})

test('a widget that is given another name is judged by that alone', async () => {
  const send = vi.fn()
  const form = openForm({ inn: '' }, send)
  form.values.passport = '1234'
  form.names[0] = 'passport'
  await form.submit()
  expect(send).toHaveBeenCalledOnce()
})

test.each([
  ['leave', {}, { a: 'short' }],
  ['blur', {}, { a: 'short', passed: 'short' }],
  ['input', { a: 'short' }, { a: 'short' }],
  ['submit', {}, {}],
] as const)('the moment "%s"', async (moment, whileTyping, afterLeaving) => {
  const form = openForm({ a: '', passed: '' }, undefined, moment)
  const settle = () => new Promise((resolve) => setTimeout(resolve)).then(flushPromises)
  await form.input('a').setValue('x')
  await settle()
  expect(form.messages()).toEqual(whileTyping)
  await form.input('a').trigger('blur')
  await form.input('passed').trigger('blur')
  await settle()
  expect(form.messages()).toEqual(afterLeaving)
})

test('sends once, and a refusal stands under its field until that changes', async () => {
  let refuse!: (error: Error) => void
  const send = vi.fn(() => new Promise((_, reject) => (refuse = reject)))
  const form = openForm({ a: 'abc', b: 'abc' }, send)
  await Promise.all([form.submit(), form.submit()])
  await form.submit()
  expect(send).toHaveBeenCalledOnce()

  refuse(refusal('b'))
  await flushPromises()
  expect(focused()).toBe('b')
  await form.input('b').trigger('blur')
  expect(form.messages()).toEqual({ b: 'taken' })
  expect(form.errorHandler).not.toHaveBeenCalled()
  await form.input('b').setValue('abcd')
  expect(form.messages()).toEqual({})
})

test.each([refusal('elsewhere'), new Error('lost')])('what has no field on the page goes on: %s', async (error) => {
  const form = openForm({ a: 'abc' }, () => Promise.reject(error))
  await form.submit()
  expect(form.errorHandler.mock.calls[0]?.[0]).toBe(error)
})

test('while it is sent nothing in it can be changed, and then the focus is back where it was', async () => {
  let refuse!: (error: Error) => void
  const form = openForm({ a: 'abc' }, () => new Promise((_, reject) => (refuse = reject)))
  form.input('a').element.focus()
  await form.submit()
  expect(form.form.attributes()).toHaveProperty('inert')
  form.input('a').element.blur() // as browsers do
  refuse(new Error('full'))
  await flushPromises()
  expect(form.form.attributes()).not.toHaveProperty('inert')
  expect(focused()).toBe('a')
})

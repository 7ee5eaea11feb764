import { mount } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import { createMemoryHistory, createRouter } from 'vue-router'
import { fakeBackend } from '../fakeBackend'
import { TwoFactorSendType } from './codeTypes'
import LoginExpiredPasswordForm from './LoginExpiredPasswordForm.vue'

test.each([
  ['CODE_REQUIRED', TwoFactorSendType.Sms],
  ['CODE_REQUIRED_SMS', TwoFactorSendType.Sms],
  ['CODE_REQUIRED_EMAIL', TwoFactorSendType.Email],
  ['CODE_REQUIRED_TOTP', TwoFactorSendType.Totp],
])('%s leads on to the second factor, with the new password', async (error, sendType) => {
  await fakeBackend({ '/v1/auth': { error } })
  const router = createRouter({ history: createMemoryHistory(), routes: [{ path: '/', component: {} }] })
  const props = { login: 'user', password: 'the-old-one', saveMe: false }
  const form = mount(LoginExpiredPasswordForm, { props, global: { plugins: [router] } })
  for (const field of form.findAll('input[type=password]')) await field.setValue('a-better-one')
  await form.get('form').trigger('submit')
  await vi.waitFor(() => expect(form.emitted('require-two-factor')).toEqual([[{ password: 'a-better-one', sendType }]]))
})

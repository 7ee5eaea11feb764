import * as services from '@/service-definitions/customer.v1'
import { access, isPassword, sendFactorCode, takeFactorCode, tooManyWrongPasswords } from '../account/access'
import { customer } from '../account/customer'
import { implement, type Call } from '../server/implement'
import { describeLinked, groupOf, linkedAccounts, type LinkedAccount } from '../account/linked'
import { sessionOf } from '../server/sessions'
import { worldOf, type World } from '../server/world'

type Refusal = { error: { code: services.LinkedAccountErrorCode } }

/** Whether somebody may link an account: he has to know its password, and its code where it asks for one. */
function credentialsRefusal(target: World | undefined, password: string, code = ''): Refusal | undefined {
  const refuse = (reason: services.LinkedAccountErrorCode) => ({ error: { code: reason } })
  if (!target) return refuse('INCORRECT_CREDENTIALS')
  if (tooManyWrongPasswords(target)) return refuse('CREDENTIALS_INPUT_LIMIT')
  if (!isPassword(target, password)) return refuse('INCORRECT_CREDENTIALS')
  const factor = access(target).secondFactor
  if (!factor) return undefined
  if (!code) {
    const required = { sms: 'CODE_REQUIRED_SMS', email: 'CODE_REQUIRED_EMAIL', totp: 'CODE_REQUIRED_TOTP' } as const
    return refuse(sendFactorCode(target, factor, 'linking') ? required[factor] : 'CODE_SENT_LIMIT')
  }
  const result = takeFactorCode(target, factor, 'linking', code)
  return result === 'right' ? undefined : refuse(result === 'limit' ? 'CODE_INPUT_LIMIT' : 'INCORRECT_CODE')
}

/** The group is kept with the account that the customer signed in to, whichever one he has switched to since. */
const mainAccount = (world: World, call: Call) => worldOf(sessionOf(call.token)?.signedInAs ?? '') ?? world

export default [
  ...implement(services.MultiaccountServiceHttpClient, {
    getList(_, world, call) {
      const main = mainAccount(world, call).login
      const accounts = groupOf(main).filter(({ isBilling }) => !isBilling)
      return { account: accounts.map((account) => describeLinked(account, main)) }
    },
    attachToGroup({ customer_login, password, name = '', code }, world, call) {
      const main = mainAccount(world, call)
      const login = customer_login.trim().toLowerCase()
      const known = groupOf(main.login).find((account) => account.login === login)
      if (known) return { error: { code: known.isBilling ? 'ACCOUNT_IN_BILLING_GROUP' : 'ACCOUNT_ALREADY_ADDED' } }
      const refusal = credentialsRefusal(worldOf(login), password, code)
      if (refusal) return refusal
      const account: LinkedAccount = { login, name }
      linkedAccounts(main).push(account)
      return { account: describeLinked(account, main.login) }
    },
    detachFromGroup({ customer_login }, world, call) {
      const main = mainAccount(world, call)
      const index = linkedAccounts(main).findIndex(({ login }) => login === customer_login)
      if (index < 0) return { error: { code: 'INTERNAL_ERROR' } }
      linkedAccounts(main).splice(index, 1)
      return { success: true }
    },
    updateName({ customer_login, name }, world, call) {
      const main = mainAccount(world, call)
      const account = groupOf(main.login).find(({ login }) => login === customer_login)
      if (!account) return { error: { code: 'INTERNAL_ERROR' } }
      account.name = name
      return { account: describeLinked(account, main.login) }
    },
    updateChangedPassword({ customer_login, password, code }, world, call) {
      const main = mainAccount(world, call)
      const account = linkedAccounts(main).find(({ login }) => login === customer_login)
      const refusal = credentialsRefusal(account && worldOf(account.login), password, code)
      if (refusal || !account) return refusal ?? { error: { code: 'INCORRECT_CREDENTIALS' } }
      account.isPasswordChanged = false
      return { account: describeLinked(account, main.login) }
    },
  }),

  ...implement(services.FreeDaysServiceHttpClient, {
    clear(_, world) {
      customer(world).freeDays = 0
      return {}
    },
  }),
  ...implement(services.LoggingServiceHttpClient, { logVisit: () => ({}) }),
  ...implement(services.InfoServiceHttpClient, {
    updateInfo({ email }, world) {
      if (customer(world).contactEmail) return { error: { code: 'FIELD_UPDATE_PROHIBITED' } }
      if (!/^[^\s@]+@[^\s@]+\.[^\s@]+$/.test(email)) return { error: { code: 'INVALID_VALUE' } }
      customer(world).contactEmail = email
      return { success: true }
    },
  }),
]

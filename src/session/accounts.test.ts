import { expect, test } from 'vitest'
import { AccountsService } from './accounts'
import { useAuthStore } from './auth'
import { fakeBackend } from './fakeBackend'

test('the main account leads, the others follow by number; nobody else’s list arrives after a sign-out', async () => {
  const backend = await fakeBackend({
    '/v1/customer/multiaccount': {
      account: [
        { customer_id: 30, balance: '-100', promised_pay: '500' },
        { customer_id: 4, balance: null },
        { customer_id: 50, is_primary: true },
      ],
    },
  })
  const accounts = new AccountsService()
  const list = await accounts.getMultiAccounts()
  expect(list.map(({ id, balance }) => [id, balance])).toEqual([
    [50, 0],
    [4, 0],
    [30, 400],
  ])
  accounts.multiAccounts.add({ customer_id: 7 })
  expect(list.map(({ id }) => id)).toEqual([50, 4, 7, 30])

  useAuthStore().syncLogin() // the earlier session has ended without this tab hearing of it
  expect(accounts.getLoadedMultiAccounts()).toEqual([])

  const late = accounts.getMultiAccounts()
  await useAuthStore().logout(false)
  await late
  expect([backend.count('/v1/customer/multiaccount'), accounts.getLoadedMultiAccounts()]).toEqual([2, []])
})

test('a balance that has changed elsewhere is not answered from the cache', async () => {
  let balance = 1
  await fakeBackend({ '/v1/customer/multiaccount': () => ({ account: [{ customer_id: 4, balance }] }) })
  const accounts = new AccountsService()
  await accounts.getMultiAccounts()
  balance = 777
  expect((await accounts.getMultiAccounts())[0]?.balance).toBe(777)
})

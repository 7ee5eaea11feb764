import { createApp, defineComponent, nextTick, ref } from 'vue'
import { expect, test } from 'vitest'
import { useList, type List } from './useList'

interface Account {
  login: string
  size: number | null
}

const setup = (pageSize?: number) => {
  const accounts = ref<Account[]>([
    { login: 'site10', size: 5 },
    { login: 'site2', size: null },
    { login: 'Ёлка', size: 30 },
    { login: 'архив', size: 12 },
  ])
  const list = useList({
    rows: () => accounts.value,
    search: (account) => [account.login],
    sorts: { login: (account) => account.login, size: (account) => account.size },
    pageSize,
  })
  return { accounts, list, logins: () => list.rows.map((account) => account.login) }
}

test('orders numbers by value and texts as a person would, missing values last', () => {
  const { list, logins } = setup()
  list.sort = { key: 'login', order: 'asc' }
  expect(logins()).toEqual(['архив', 'Ёлка', 'site2', 'site10'])
  list.sort = { key: 'size', order: 'asc' }
  expect(logins()).toEqual(['site10', 'архив', 'Ёлка', 'site2'])
  list.sort = { key: 'size', order: 'desc' }
  expect(logins()).toEqual(['Ёлка', 'архив', 'site10', 'site2'])
})

test('a filter starts at the first page, and a page that no longer exists gives way', async () => {
  const { accounts, list, logins } = setup(2)
  list.page = 2
  expect(logins()).toEqual(['Ёлка', 'архив'])
  list.query = ' SITE '
  await nextTick()
  expect([list.page, list.pages, list.total]).toEqual([1, 1, 2])
  expect(logins()).toEqual(['site10', 'site2'])

  list.query = ''
  await nextTick()
  list.page = 2
  accounts.value = accounts.value.slice(0, 1)
  await nextTick()
  expect(logins()).toEqual(['site10'])

  accounts.value = [{ login: 'my\u00A0site', size: 1 }]
  list.query = 'my site'
  expect(logins()).toEqual(['my\u00A0site'])
})

test('who comes back to the page finds his view of the list, and who opens it anew does not', async () => {
  const rows = ['site1', 'site2', 'shop1', 'site3']
  let list!: List<string>
  const AccountList = defineComponent({
    setup() {
      list = useList({ rows: () => rows, search: (row) => [row], pageSize: 2 })
      return () => list.rows.join()
    },
  })
  const open = () => createApp(AccountList).mount(document.createElement('div')).$el.textContent
  expect(open()).toBe('site1,site2')
  list.query = 'site'
  await nextTick()
  list.page = 2
  await nextTick()
  dispatchEvent(new Event('popstate'))
  expect(open()).toBe('site3')
  dispatchEvent(new Event('pointerdown'))
  expect(open()).toBe('site1,site2')
})

test('a filter finds names that are written in another way', () => {
  const { accounts, list, logins } = setup()
  accounts.value = ['Чай'.normalize('NFD'), 'Счёт', 'счет', 'пример.рф'].map((login) => ({ login, size: null }))
  list.query = 'чай'
  expect(logins()).toHaveLength(1)
  list.query = 'счёт'
  expect(logins()).toEqual(['Счёт', 'счет'])
  list.query = 'xn--' // not all of it yet
  expect(logins()).toHaveLength(0)
  list.query = 'XN--e1afmkfd.xn--p1ai'
  expect(logins()).toEqual(['пример.рф'])
})

import { afterEach, expect, test, vi } from 'vitest'
import { effectScope, ref } from 'vue'
import type { DnsRecord } from '@/service-definitions/dns.legacy'
import { IMAP_HOSTS } from '@/service-definitions/mailProtected.v1'
import { fakeBackend } from '@/session/fakeBackend'
import { isSameName, splitEmail } from './addresses'
import { useMailImportStore } from './imports/mailImportStore'
import { useImapServer } from './imports/useImapServer'
import { sendsMailElsewhere } from './mailboxes/exchangers'
import { isInBlockedZone, validateMailboxName, validateMailboxPassword } from './mailboxRules'
import { toMailDomain, toSettingsInfo } from './mailModel'
import { useMailStore } from './mailStore'
import { formatQuota } from './sizes'

afterEach(() => void vi.useRealTimers())

test('names of mailboxes, and zones that have none', () => {
  for (const name of ['Info', 'info ', 'a'.repeat(63), [...'a'.repeat(63)].join('.')])
    expect(validateMailboxName(name)).toBe(true)
  for (const name of ['.a', 'a.', 'a._b', 'a b', 'a@b.ru', 'a'.repeat(64)])
    expect(validateMailboxName(name)).not.toBe(true)
  expect([' a b', 'a b ', 'a b'].map((password) => validateMailboxPassword(password) === true)).toEqual([
    false,
    false,
    true,
  ])
  expect(['shop.ML', 'ml.ru', 'shop.html'].map(isInBlockedZone)).toEqual([true, false, false])
})

test('addresses are split at the last "@" and compared in any spelling', () => {
  expect(['a@b@c.ru', 'info'].map(splitEmail)).toEqual([
    ['a@b', 'c.ru'],
    ['info', ''],
  ])
  expect(isSameName(' Info@Пример.рф ', 'info@xn--e1afmkfd.xn--p1ai')).toBe(true)
})

test.each([
  [10_000, '10 ГБ'],
  [999_999, '1 000,0 ГБ'],
  [2_500_000, '2,5 ТБ'],
  [Infinity, '∞'],
])('a quota of %d MB reads %s', (megabytes, text) =>
  expect(formatQuota(megabytes)).toBe(text.replaceAll(' ', '\u00A0')),
)

test.each([
  [[], false],
  [['mx1.zorun.ru.', 'MX2.zorun.example.'], false],
  [['mx1.zorun.ru.', 'mx1.zorun.ru.other.com.'], true],
])('exchangers %j lead elsewhere: %s', (hosts, isElsewhere) => {
  const records = hosts.map((EXCHANGE): DnsRecord => ({ NAME: '@', TYPE: 'MX', TTL: 300, RDATA: { EXCHANGE } }))
  expect(sendsMailElsewhere(records)).toBe(isElsewhere)
})

test('a setting that is switched off is sent, and no other', () => {
  expect(JSON.stringify(toSettingsInfo({ filter_status: false }))).toBe('{"spam_filter":{"enabled":false}}')
})

test("a password never goes to the server of an earlier address, and a late lookup doesn't undo a choice", async () => {
  vi.useFakeTimers()
  const address = ref('')
  const answers: ((host: string) => void)[] = []
  const server = effectScope().run(() => useImapServer(address, () => new Promise((answer) => answers.push(answer))))!
  async function type(text: string) {
    address.value = text
    await vi.advanceTimersByTimeAsync(300)
  }
  async function answer(index: number, host: string) {
    answers[index]!(host)
    await vi.advanceTimersByTimeAsync(0)
  }

  await type('a@first.example')
  await answer(0, 'imap.first.example')
  expect(server).toMatchObject({ provider: 'other', host: 'imap.first.example' })

  await type('a@second.example')
  expect(server.host).toBe('')
  address.value = 'a@gmail.com'
  const settled = server.settle().then(() => server.host)
  await answer(2, IMAP_HOSTS.gmail)
  expect(await settled).toBe(IMAP_HOSTS.gmail)
  await answer(1, 'imap.second.example')
  expect(server).toMatchObject({ provider: 'gmail', otherHost: '' })

  await type('a@third.example')
  server.otherHost = 'imap.typed.example'
  server.provider = 'yahoo'
  await answer(3, 'imap.third.example')
  expect(server.host).toBe(IMAP_HOSTS.yahoo)
})

test('nothing is claimed of a mailbox whose reply is lost: its password may be another', async () => {
  await fakeBackend({
    '/v1/mail-protected/mailbox': (body: object | '') =>
      body ? new Response('', { status: 502 }) : { mailbox: [{ domain_id: 5, mailbox: 'info' }] },
  })
  const created = useMailStore().createMailbox(toMailDomain({ domain_id: 5 }), 'info', 'Winter-2026')
  await expect(created).rejects.toThrow('задайте ей новый пароль')
})

test("an import's new password leaves alone the folder that another device has set since", async () => {
  const sent: object[] = []
  let destination_directory = 'INBOX'
  await fakeBackend({
    '/v1/mail-protected/imap-sync/tasks/1': (body: object | '') => {
      if (body) sent.push(body)
      return { task: { task_id: 1, source_imap_login: 'a@other.example', destination_directory } }
    },
    '/v1/mail-protected/imap-sync/check-login': { success: true },
  })
  const store = useMailImportStore()
  const shown = await store.getSyncEdit({ imap_sync_id: 1 } as never)
  destination_directory = 'Archive'
  for (const d_dir of ['INBOX', 'Other']) await store.changeImapTask(shown, { ...shown, s_pass: 'new', d_dir })
  expect(sent).toMatchObject(['Archive', 'Other'].map((imap_directory) => ({ imap_directory })))
})

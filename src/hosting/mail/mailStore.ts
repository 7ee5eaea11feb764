import { computed } from 'vue'
import { outcomeOf } from '@/core/changes/outcome'
import type { Resource } from '@/core/changes/resource'
import { createEachOnce, mayBeDone, warnOfPassword } from '@/core/errors/lostReply'
import { accept, ifNotFound, ifRefused, isRefusal, RefusalError } from '@/core/errors/refusals'
import { t } from '@/core/text/i18n'
import { createServiceClient } from '@/core/transport/clients'
import { noInvalidateOptions } from '@/core/transport/requestPresets'
import {
  ForwardServiceHttpClient,
  MailboxServiceHttpClient,
  type OfMailbox,
} from '@/service-definitions/mailProtected.v1'
import { useCustomerStore } from '@/session/customer'
import { defineTopicStore } from '@/session/topicStore'
import { showNotification } from '@/uikit/feedback/notifications'
import { isSameName } from './addresses'
import { useMailDomainsStore } from './mailDomainsStore'
import {
  keyOf,
  toMailbox,
  toSettings,
  toSettingsInfo,
  type MailboxRecord,
  type MailboxSettings,
  type MailDomain,
} from './mailModel'
import { forwardRefusals, mailboxRefusals } from './refusals'

/** Whatever it holds by now: the customer may have gone on to another domain. */
const reloadOpen = <Data>(resource: Resource<Data, number>) =>
  resource.key === undefined ? undefined : resource.load(resource.key)

/**
 * The mailboxes of one domain; settings and forwarding of one mailbox. Every change is told its mailbox, so none can
 * land on another that was opened before or since.
 */
export const useMailStore = defineTopicStore('mail', (topic) => {
  const service = createServiceClient(MailboxServiceHttpClient)
  const forwardService = createServiceClient(ForwardServiceHttpClient)
  const customerStore = useCustomerStore()
  const { domains, params } = useMailDomainsStore()

  const mailboxes = topic.resource({
    empty: (): MailboxRecord[] => [],
    read: async (options, id: number) =>
      ((await service.getMailboxes({ domain_id: String(id) }, options)).mailbox ?? []).map(toMailbox),
  })

  /** A mailbox comes or goes: its domain's counts and domain mail change with it, in every tab. */
  function changeMailboxes(
    id: number,
    send: () => Promise<unknown>,
    options?: { found: (list: MailboxRecord[]) => unknown; show: (list: MailboxRecord[]) => MailboxRecord[] },
  ) {
    const later = { reload: false }
    const change = () => mailboxes.change(send, { key: id, ...later, ...options })
    return domains.change(() => params.change(change, later), later)
  }

  /** The change is made whatever becomes of these loads; `otherwise` says so. */
  async function reloadAfterChange(loads: unknown[], otherwise: string) {
    try {
      await topic.unlessLeft(Promise.all([domains.load(), ...loads]))
    } catch (error) {
      if (outcomeOf(error) === 'left') throw error
      showNotification({ type: 'error', message: otherwise })
    }
  }

  const named = (list: MailboxRecord[], name = '') =>
    list.flatMap(({ mailbox }) => (!name || isSameName(mailbox, name) ? { id: mailbox } : []))
  const sendMailbox = createEachOnce({
    async create(request: OfMailbox & { password: string }) {
      const isGone = { mailbox: undefined, error: { code: 'DOMAIN_NOT_FOUND' as const } }
      await accept(service.createMailbox(request).catch(ifNotFound(isGone)), 'mailbox', mailboxRefusals())
      return { id: request.mailbox }
    },
    findNamesakes: async ({ domain_id, mailbox }) => named(await mailboxes.readNewest(Number(domain_id)), mailbox),
    // An older one of that name has another password.
    known: ({ domain_id }) =>
      mailboxes.isLoaded && String(mailboxes.key) === domain_id ? named(mailboxes.data) : undefined,
  })

  /** Answers with the new mailbox, if the list has it. */
  async function createMailbox({ id }: MailDomain, name: string, password: string) {
    await changeMailboxes(id, () => sendMailbox({ domain_id: String(id), mailbox: name, password })).catch((error) => {
      if (isRefusal(error, 'MAILBOX_ALREADY_EXISTS')) void mailboxes.refresh() // it has to be in the list then
      throw error
    })
    await reloadAfterChange(
      [reloadOpen(mailboxes)],
      t('E-mail создан, но не удалось обновить список почтовых ящиков. Попробуйте обновить страницу позже'),
    )
    return mailboxes.data.find((known) => known.id === id && isSameName(known.mailbox, name))
  }

  async function deleteMailbox(mailbox: MailboxRecord) {
    await changeMailboxes(mailbox.id, () => service.deleteMailbox(keyOf(mailbox)).catch(ifNotFound()), {
      found: (list) => list.every((known) => known.mailbox !== mailbox.mailbox),
      show: (list) => list.filter((known) => known.mailbox !== mailbox.mailbox),
    })
    await reloadAfterChange(
      [reloadOpen(params), customerStore.reloadCustomer()],
      t('E-mail удалён, но не удалось обновить список почтовых ящиков. Попробуйте обновить страницу позже'),
    )
  }

  async function createAuthToken(mailbox: MailboxRecord) {
    const { token, service_key = '' } = await topic.unlessLeft(
      service.createAuthToken(keyOf(mailbox), noInvalidateOptions()),
    )
    if (!token) throw new RefusalError()
    return { token, service_key }
  }

  /** The change of a password that got no answer: sent again, it may be refused as the one in force. */
  let unanswered = ''
  topic.onReset(() => (unanswered = ''))

  async function changeMailboxPassword(mailbox: MailboxRecord, new_password: string) {
    const request = { ...keyOf(mailbox), new_password }
    const words = JSON.stringify(request)
    const isRepeated = words === unanswered
    async function send() {
      unanswered = ''
      const sent = accept(service.changePassword(request), 'success', mailboxRefusals())
      await (isRepeated ? sent.catch(ifRefused('PASSWORD_ALREADY_USED')) : sent).catch((error: unknown) => {
        if (mayBeDone(error)) unanswered = words
        warnOfPassword(error)
      })
    }
    // No change of the list, but a mailbox that is gone must leave it.
    await mailboxes.change(send, { show: (list) => list })
  }

  // Settings

  const settings = topic.resource({
    empty: toSettings,
    read: async (options, key: OfMailbox) => toSettings((await service.getMailboxSettings(key, options)).settings),
  })

  const hasAll = (now: MailboxSettings, changes: Partial<MailboxSettings>) =>
    (Object.keys(changes) as (keyof MailboxSettings)[]).every((name) => now[name] === changes[name])

  /** Each reply holds all settings: one that overtook another would be undone by it. */
  const inTurn = topic.queue()
  const setMailboxData = (mailbox: MailboxRecord, changes: Partial<MailboxSettings>) =>
    settings.change(
      () =>
        inTurn(async () => {
          const request = { ...keyOf(mailbox), ...toSettingsInfo(changes) }
          return toSettings(await accept(service.updateMailboxSettings(request), 'settings'))
        }),
      { key: keyOf(mailbox), found: (now) => hasAll(now, changes) && now, show: (_, changed) => changed },
    )

  // Forwarding

  const forwards = topic.resource({
    empty: (): string[] => [],
    read: async (options, key: OfMailbox) =>
      ((await forwardService.getForwards(key, options)).forward ?? []).map(({ email = '' }) => email),
  })
  const without = (list: string[], email: string) => list.filter((known) => known !== email)

  const addForward = (mailbox: MailboxRecord, email: string) =>
    forwards.change<unknown>(
      () =>
        accept(
          forwardService.createForward({ ...keyOf(mailbox), email }).catch(ifNotFound<undefined>()),
          'forward',
          forwardRefusals(),
        ),
      // Only the service knows whether it has kept the blanks, and a removal must name the address as it is kept.
      {
        key: keyOf(mailbox),
        found: (list) => list.some((known) => isSameName(known, email)),
        show: (list) => [...without(list, email), email],
        reload: email !== email.trim(),
      },
    )

  const removeForward = (mailbox: MailboxRecord, email: string) =>
    forwards.change<unknown>(() => forwardService.deleteForward({ ...keyOf(mailbox), email }).catch(ifNotFound()), {
      key: keyOf(mailbox),
      found: (list) => !list.includes(email),
      show: (list) => without(list, email),
    })

  return {
    mailboxes,
    settings,
    forwards,
    mailboxList: computed(() => mailboxes.data),
    mailboxSettings: computed(() => settings.data),
    forwardList: computed(() => forwards.data),
    loadMailboxList: (domainId: number) => mailboxes.load(domainId),
    loadMailboxSettings: (mailbox: MailboxRecord) => settings.load(keyOf(mailbox)),
    loadForwardList: (mailbox: MailboxRecord) => forwards.load(keyOf(mailbox)),
    createMailbox,
    deleteMailbox,
    createAuthToken,
    changeMailboxPassword,
    setMailboxData,
    addForward,
    removeForward,
  }
})

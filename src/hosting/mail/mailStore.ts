import { computed } from 'vue'
import { attempt, outcomeOf } from '@/core/changes/outcome'
import type { Resource } from '@/core/changes/resource'
import { accept, ifNotFound, RefusalError } from '@/core/errors/refusals'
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
import { newAccountInDoubt } from '@/uikit/fields/passwords'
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

/** Reloads what the resource holds by now: the customer may have gone on to another domain. */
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
    options?: { show: (list: MailboxRecord[]) => MailboxRecord[] },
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

  /** Answers with the new mailbox, if the list has it. */
  async function createMailbox({ id }: MailDomain, name: string, password: string) {
    const request = { domain_id: String(id), mailbox: name, password }
    const isGone = { mailbox: undefined, error: { code: 'DOMAIN_NOT_FOUND' as const } }
    const send = () => accept(service.createMailbox(request).catch(ifNotFound(isGone)), 'mailbox', mailboxRefusals())
    await changeMailboxes(id, () => attempt(send, { doubt: newAccountInDoubt() }))
    await reloadAfterChange(
      [reloadOpen(mailboxes)],
      t('E-mail создан, но не удалось обновить список почтовых ящиков. Попробуйте обновить страницу позже'),
    )
    return mailboxes.data.find((known) => known.id === id && isSameName(known.mailbox, name))
  }

  async function deleteMailbox(mailbox: MailboxRecord) {
    await changeMailboxes(mailbox.id, () => service.deleteMailbox(keyOf(mailbox)).catch(ifNotFound()), {
      show: (list) => list.filter((known) => known.mailbox !== mailbox.mailbox),
    })
    await reloadAfterChange(
      [reloadOpen(params), customerStore.reloadCustomer()],
      t('E-mail удалён, но не удалось обновить список почтовых ящиков. Попробуйте обновить страницу позже'),
    )
  }

  async function createAuthToken(mailbox: MailboxRecord) {
    const { token, service_key = '' } = await service.createAuthToken(keyOf(mailbox), noInvalidateOptions())
    if (!token) throw new RefusalError()
    return { token, service_key }
  }

  /** No change of the list, but a mailbox that is gone leaves it. */
  function changeMailboxPassword(mailbox: MailboxRecord, new_password: string) {
    const send = () => accept(service.changePassword({ ...keyOf(mailbox), new_password }), 'success', mailboxRefusals())
    // Sent again, the same one would be refused as used.
    const doubt = t('Ответ сервера не получен: пароль мог измениться. Попробуйте войти с новым или задайте другой')
    return mailboxes.change(() => attempt(send, { doubt }), { show: (list) => list })
  }

  // Settings

  const settings = topic.resource({
    empty: toSettings,
    read: async (options, key: OfMailbox) => toSettings((await service.getMailboxSettings(key, options)).settings),
  })

  /** Each reply holds all settings: one that overtook another would be undone by it. */
  const inTurn = topic.queue()
  const setMailboxData = (mailbox: MailboxRecord, changes: Partial<MailboxSettings>) =>
    settings.change(
      () =>
        inTurn(async () => {
          const request = { ...keyOf(mailbox), ...toSettingsInfo(changes) }
          return toSettings(await accept(service.updateMailboxSettings(request), 'settings'))
        }),
      { key: keyOf(mailbox), show: (_, changed) => changed },
    )

  // Forwarding

  const forwards = topic.resource({
    empty: (): string[] => [],
    read: async (options, key: OfMailbox) =>
      ((await forwardService.getForwards(key, options)).forward ?? []).map(({ email = '' }) => email),
  })
  const without = (list: string[], email: string) => list.filter((known) => known !== email)

  function addForward(mailbox: MailboxRecord, email: string) {
    const key = keyOf(mailbox)
    const send = () =>
      accept(
        forwardService.createForward({ ...key, email }).catch(ifNotFound<undefined>()),
        'forward',
        forwardRefusals(),
      )
    const isThere = async () => (await forwards.readNewest(key)).some((known) => isSameName(known, email))
    return forwards.change(() => attempt(send, { done: isThere }), {
      key,
      show: (list) => [...without(list, email), email],
      // Only the service knows whether it has kept the blanks, and a removal must name the address as it is kept.
      reload: email !== email.trim(),
    })
  }

  const removeForward = (mailbox: MailboxRecord, email: string) =>
    forwards.change(() => forwardService.deleteForward({ ...keyOf(mailbox), email }).catch(ifNotFound()), {
      key: keyOf(mailbox),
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

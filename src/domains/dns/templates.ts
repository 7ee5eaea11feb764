/** Ready-made records: where a domain's mail goes, and the proof of ownership that webmaster tools ask for. */
import { settings } from '@/config'
import { t } from '@/core/text/i18n'
import type { DnsRecord } from '@/service-definitions/dns.legacy'
import { readHost } from '@/uikit/fields/typed'
import { capitalize } from '@/uikit/utilities'
import { bareText, createRecord, excludeRecordTypes, type DnsNode } from './dnsModel'

export const MailProvider = { Zorun: 'zorun', Google: 'google', Yandex: 'yandex', Mailru: 'mailru' } as const
export type MailProvider = (typeof MailProvider)[keyof typeof MailProvider]
export const SiteVerificationProvider = { Google: 'google', Yandex: 'yandex', Mailru: 'mailru' } as const
export type SiteVerificationProvider = Exclude<MailProvider, 'zorun'>

export const PROVIDER_NAME_SERVERS = settings.nameServers
export const isProviderServer = (name: string) => PROVIDER_NAME_SERVERS.includes(readHost(name))

export const getMailProviderLabel = (provider: MailProvider) =>
  provider === MailProvider.Mailru ? settings.mailruBrand : capitalize(provider)

const perProvider = <Value>(make: (provider: MailProvider) => Value) =>
  Object.fromEntries(Object.values(MailProvider).map((name) => [name, make(name)])) as Record<MailProvider, Value>

/** Without those that take no mail: a provider may have none of his own. */
export const OFFERED_MAIL_PROVIDERS = Object.values(MailProvider).filter(
  (provider) => settings.mailServices[provider].exchangers.length,
)

/** The first exchanger alone, then two to each preference: 10, 20, 20, 30, 30. */
export const MAIL_PROVIDER_MX_RECORDS = perProvider((provider) =>
  settings.mailServices[provider].exchangers.map((EXCHANGE, index) => ({
    PREFERENCE: 10 + 10 * Math.ceil(index / 2),
    EXCHANGE,
  })),
)

/** Each allows the provider's own servers too: the sites send their letters from there. */
export const SPF_TEMPLATES = perProvider((provider) => {
  const senders = [...new Set([provider, MailProvider.Zorun])].filter((name) => settings.mailServices[name].spfDomain)
  return `v=spf1 ${senders.map((sender) => `include:${settings.mailServices[sender].spfDomain}`).join(' ')} ~all`
})

export const SITE_VERIFICATION_TEMPLATES: Record<SiteVerificationProvider, (code: string) => string> = {
  google: (code) => `google-site-verification=${code}`,
  yandex: (code) => `yandex-verification: ${code}`,
  mailru: (code) => `wmail-verification: ${code}`,
}

type Draft = Pick<DnsNode, 'name'> & { records?: DnsRecord[] }

export const isSpf = ({ TYPE, RDATA }: DnsRecord) => TYPE === 'TXT' && /v=spf1/i.test(String(RDATA.TXTDATA))

const policyOf = ({ RDATA }: DnsRecord) => /^v=(DMARC|DKIM)1/.exec(bareText(RDATA.TXTDATA))?.[1]

/** What is wrong with a name's second DMARC or DKIM record: receivers ignore both. */
export function policyConflict(record: DnsRecord, records: DnsRecord[]) {
  const policy = policyOf(record)
  if (policy && records.some((other) => other !== record && policyOf(other) === policy))
    return t('Запись {0} уже есть, а у имени она может быть только одна', [policy])
}

/**
 * Two SPF records make both invalid. The senders of all go into one, and the added one decides on everybody else. Beside that
 * "all" a "redirect" would be ignored. Of the old ones, those that are `replaced` go.
 */
export function joinSpf(records: DnsRecord[], added: DnsRecord, replaced: string[] = []) {
  const old = records.filter(isSpf)
  if (!isSpf(added) || !old.length) return undefined
  const termsOf = ({ RDATA }: DnsRecord) =>
    bareText(RDATA.TXTDATA)
      .split(/\s+/)
      .slice(1)
      .map((term) => term.replace(/^redirect=/i, 'include:'))
  const terms = [...old.flatMap(termsOf).filter((term) => !replaced.includes(term)), ...termsOf(added)]
  const isForAll = (term: string) => /^[-+~?]?all$/i.test(term)
  const senders = new Set(terms.filter((term) => !isForAll(term)))
  const TXTDATA = ['v=spf1', ...senders, terms.findLast(isForAll) ?? '~all'].join(' ')
  return [...records.filter((record) => !isSpf(record)), { ...added, RDATA: { TXTDATA } }]
}

const mailServices = Object.values(settings.mailServices).map(({ spfDomain }) => `include:${spfDomain}`)

/**
 * Gives the node a new list: the provider's MX and SPF records take the place of another mail service's. Whoever else may send
 * letters, such as a newsletter service, still may. Hand it a copy, not the store's.
 */
export function applyMailProviderRecords(node: Draft, provider: MailProvider) {
  const records = [
    ...excludeRecordTypes(node.records ?? [], 'MX'),
    ...MAIL_PROVIDER_MX_RECORDS[provider].map((data) => createRecord(node.name, 'MX', { ...data })),
  ]
  const spf = createRecord(node.name, 'TXT', { TXTDATA: SPF_TEMPLATES[provider] })
  const replaced = mailServices.filter((sender) => !SPF_TEMPLATES[provider].includes(sender))
  node.records = joinSpf(records, spf, replaced) ?? [...records, spf]
}

export function addSiteVerificationRecord(node: Draft, provider: SiteVerificationProvider, typed: string) {
  const code = bareText(typed)
  // These services give the whole text to copy, not the code alone.
  const TXTDATA = code.includes('verification') ? code : SITE_VERIFICATION_TEMPLATES[provider](code)
  node.records = [...(node.records ?? []), createRecord(node.name, 'TXT', { TXTDATA })]
}

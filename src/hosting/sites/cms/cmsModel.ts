/** The installer's records as the screens know them. */
import { escapeHtml } from '@/core/text/html'
import { i18n, t } from '@/core/text/i18n'
import { toShownName } from '@/core/text/domainNames'
import type {
  CmsCatalog,
  CmsEntry,
  CmsSettings,
  InstalledCmsReply,
  InstalledCmsRow,
} from '@/service-definitions/cms.legacy'

export const toCmsInstalledSite = ({ id, site_id, path, domains, cms, cp_url, status }: InstalledCmsRow) => ({
  /** The site's id. */
  id: String(site_id),
  path: path ?? '',
  domains: domains ?? [],
  installId: String(id),
  cmsName: cms?.name ?? '',
  cmsDisplayName: cms?.name_display ?? cms?.name ?? '',
  cmsVersion: cms?.version ?? '',
  cmsAdminUrl: cp_url ?? '',
  status,
  statusIsError: () => status === 'error',
  statusIsInstalling: () => status === 'installing',
  statusIsInstalled: () => status === 'installed',
})
export type CmsInstalledSite = ReturnType<typeof toCmsInstalledSite>

export function toCmsCatalogItem(entry: CmsEntry, catalog: CmsCatalog) {
  const settings = (entry.settings ?? [])
    .toSorted((a, b) => Number(a) - Number(b))
    .flatMap((id) => catalog.settings?.[id] ?? [])
  const hasType = (type: string) => Boolean(entry.types?.includes(type))
  return {
    name: entry.name,
    displayName: entry.name_display ?? entry.name,
    description: entry.cms_desc ?? '',
    url: entry.cms_url ?? '',
    versions: entry.versions ?? [],
    sitesDomains: catalog.sites_domains,
    settings,
    isFree: () => entry.is_free === '1',
    hasTypeUniversal: () => hasType('1'),
    hasTypeCommerce: () => hasType('2'),
    hasTypeBlog: () => hasType('3'),
    hasSettingByName: (name: string) => settings.some((setting) => setting.name === name),
  }
}
export type CmsCatalogItem = ReturnType<typeof toCmsCatalogItem>

export const toCmsInstalledInfo = (reply: InstalledCmsReply) => ({
  name: reply.name ?? '',
  displayName: reply.name_display ?? '',
  description: reply.cms_desc ?? '',
  url: reply.cms_url ?? '',
  adminUrl: reply.cp_url ?? '',
  finalText: reply.complete_text ?? '',
  settings: reply.settings ?? {},
})
export type CmsInstalledInfo = ReturnType<typeof toCmsInstalledInfo>

/** The back end's wording in the customer's language, where the panel has it. */
export const translated = (text = '') => (i18n.global.te(text) ? t(text) : text)

/** The installer's markup with the site's address, the database and its password in the places of $1, $2 and $3. */
export function fillCompletionText(markup: string, { site_url, dbname, dbpassword }: CmsSettings = {}) {
  const values = [site_url?.value, dbname?.value, dbpassword?.value]
  // A function, not a text: a password with "$&" in it would be read as a pattern.
  return translated(markup).replace(/\$(\d)/g, (_, place: string) => escapeHtml(values[Number(place) - 1]))
}

export const shortenAddress = (address: string) =>
  address.length > 24 ? `${address.slice(0, 14)}...${address.slice(-10)}` : address

export const toShownEmail = (email: string) => email.replace(/[^@]+$/, (domain) => toShownName(domain))

const pictured = [
  'amiro',
  'bitrix',
  'django',
  'drupal',
  'joomla',
  'magento',
  'modx',
  'moodle',
  'opencart',
  'phpbb',
  'phpshop',
  'prestashop',
  'typo3',
  'wordpress',
]
export const cmsIcon = (name: string) => (pictured.includes(name) ? `${name}Cms-24-filled` : 'appGeneric-20-outlined')

import { webAddress } from '@/core/links/addresses'
import { t } from '@/core/text/i18n'
import type { AddonInfo } from '@/service-definitions/k8s.v1'

export const isInstalling = ({ status }: AddonInfo) => status === 'INSTALLING' || status === 'PENDING'
export const isIncompatible = (addon: AddonInfo) => addon.is_k8s_version_compatible === false
export const hasProblem = (addon: AddonInfo) => addon.status === 'ERROR' || isIncompatible(addon)

/** Cut between words: as late as can be from 80 to 100 characters, else as early as can be after them. */
export function shorten(text: string) {
  const start = /^(.{80,100})\s./s.exec(text)?.[1] ?? /^(.{101,}?)\s./s.exec(text)?.[1]
  return start ? `${start}…` : text
}

export function passesFilter(addon: AddonInfo, filter?: string) {
  if (filter === 'installed') return addon.status === 'INSTALLED'
  return filter !== 'warning' || hasProblem(addon)
}

const { compare } = new Intl.Collator('en', { numeric: true })
const numberOf = (version: string) => version.replace(/^\D+/, '')

/** Where the service doesn't say whether the add-on fits a cluster of this version, the versions do. */
export const judged = (addon: AddonInfo, version = ''): AddonInfo => ({
  is_k8s_version_compatible: !version || compare(numberOf(version), numberOf(addon.meta?.k8s_min_version ?? '')) >= 0,
  ...addon,
})

/** The highest version first. */
export function imagesOf({ meta }: AddonInfo) {
  return (meta?.docker_image ?? [])
    .map((image, place) => ({ image, version: meta?.docker_image_version?.[place] ?? '' }))
    .sort((a, b) => compare(numberOf(b.version), numberOf(a.version)))
}

export const linksOf = ({ meta }: AddonInfo) =>
  [
    { title: t('Официальный сайт'), href: webAddress(meta?.official_url) },
    { title: t('Документация'), href: webAddress(meta?.docs_url) },
  ].filter(({ href }) => href)

interface News {
  fits(addon: AddonInfo): boolean
  text(name?: string): string
}
const hasBegun: News = { fits: isInstalling, text: (name) => t('{0} устанавливается', [name]) }

export const addonEvents = new Map<string, News>([
  ['cloud.k8s.addon.created', hasBegun],
  ['cloud.k8s.addon.reinstalled', hasBegun],
  [
    'cloud.k8s.addon.installed',
    { fits: ({ status }) => status === 'INSTALLED', text: (name) => t('{0} успешно установлен', [name]) },
  ],
  [
    'cloud.k8s.addon.deleted',
    {
      fits: ({ is_installed, status = 'UNKNOWN' }) => !is_installed && status === 'UNKNOWN',
      text: (name) => t('{0} успешно удален', [name]),
    },
  ],
])

/** An event does not say which add-on it is about: it is the first that has changed in the way the event tells of. */
export function announcementOf(event: string, before: AddonInfo[], after: AddonInfo[]) {
  const news = addonEvents.get(event)
  const changed = after.find((addon) => {
    const old = before.find(({ name }) => name === addon.name)
    return (!old || old.status !== addon.status || old.is_installed !== addon.is_installed) && news?.fits(addon)
  })
  return changed && news?.text(changed.display_name)
}

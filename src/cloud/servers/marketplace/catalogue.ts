/** How the marketplace's items are ordered, and asked for. */
import { t } from '@/core/text/i18n'
import type { SoftwareCategory } from '@/service-definitions/vps.v1'
import type { SoftwareEntry } from './software'

/** Two entries of the category list that the marketplace doesn't know: everything, and the pinned software. */
export const ALL_ITEMS_ID = '_all'

export const PINNED_ITEMS_ID = '_pinned'

/** Tells entries apart, also after the marketplace was loaded anew. */
export const softwareKey = ({ id, license_info }: SoftwareEntry) => `${id}_${license_info?.id ?? 0}`

export const isPinned = (entry: SoftwareEntry) => !!entry.metadata?.is_pinned

export const byWeight = (entries: SoftwareEntry[]) =>
  [...entries].sort((a, b) => (b.metadata?.weight ?? 0) - (a.metadata?.weight ?? 0))

/** The versions and licences of each pinned product, where the first of them stood. */
export function pinnedGroups(entries: SoftwareEntry[]) {
  const groups = new Map<string | undefined, SoftwareEntry[]>()
  for (const entry of entries.filter(isPinned)) groups.set(entry.name, [...(groups.get(entry.name) ?? []), entry])
  return [...groups.values()]
}

export interface CategoryGroup {
  /** Only "all" and "most popular" have one: an icon of the panel. */
  category: SoftwareCategory & { icon?: string }
  softwareList: SoftwareEntry[]
}

/** All, the popular ones, then the items' own categories as they first appear. */
export function categoriesOf(entries: SoftwareEntry[]): CategoryGroup[] {
  const own = new Map<string, CategoryGroup>()
  for (const entry of entries)
    for (const category of entry.category ?? []) {
      if (!own.has(category.sys_name)) own.set(category.sys_name, { category, softwareList: [] })
      own.get(category.sys_name)!.softwareList.push(entry)
    }
  return [
    { category: { sys_name: ALL_ITEMS_ID, name: t('Все'), icon: 'viewGrid-16-outlined' }, softwareList: entries },
    {
      category: { sys_name: PINNED_ITEMS_ID, name: t('Самые популярные'), icon: 'flag-16-outlined' },
      softwareList: entries.filter(isPinned),
    },
    ...own.values(),
  ].map(({ category, softwareList }) => ({ category, softwareList: byWeight(softwareList) }))
}

/** The marketplace takes one filter at a time. */
export interface SoftwareListRequest {
  category_name?: string
  display_name?: string
  is_pinned?: boolean
}

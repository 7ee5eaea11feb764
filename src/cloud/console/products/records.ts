import type { CloudEntity, ProjectEntry } from './cloudProduct'

/** What the records of all back ends have in common. Some call their name `name`, and their id is their slug. */
interface CloudRecord {
  id: string
  name?: string
  display_name?: string
  slug?: string
  project_id?: string
  ui_pinned?: boolean
  display_rank?: string
  ui_pin_changed_at?: string
  created_at?: string
  price_day?: number | string
}

const nameOf = ({ display_name, name = '' }: CloudRecord) => display_name ?? name

/** `look`: what only the product itself knows. */
export const cloudEntity = (
  record: CloudRecord,
  look: Pick<CloudEntity, 'type' | 'icon' | 'href'> & Partial<CloudEntity>,
): CloudEntity => ({
  id: record.id,
  displayName: nameOf(record),
  icon2x: look.icon,
  slug: record.slug ?? record.id,
  projectId: record.project_id ?? '',
  isPinned: !!record.ui_pinned,
  displayRank: record.display_rank ?? '',
  pinnedAt: record.ui_pin_changed_at ?? '',
  ...look,
})

export const projectEntry = (record: CloudRecord): ProjectEntry => ({
  id: record.id,
  display_name: nameOf(record),
  created_at: record.created_at ?? '',
  price_day: Number(record.price_day) || 0,
  record,
})

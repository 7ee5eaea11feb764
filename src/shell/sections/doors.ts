import { shallowRef, type Component, type ShallowRef } from 'vue'
import { nextTask } from '@/uikit/browser/nextTask'
import type { LoadSeries } from '@/service-definitions/info.legacy'
import { sections } from './sections'

/**
 * What the shell's own places (header, navigation, banners, layout) ask of sections. A section opens a door in its
 * `section.ts`: `doors: { tickets: async () => (await import('./tickets')).useTicketStore() }`.
 */
interface Doors {
  /** Support: for the badge of unread answers and their desktop notices. */
  tickets: { readonly ticketList: readonly Ticket[]; ensureTicketList(): Promise<unknown> }
  /** Hosting sites: for the header's warnings and the news of the site profiler. */
  sites: SitesDoor
  /** Hosting statistics: for the main page's chart and its question for a first e-mail address. */
  hostingInfo: { loadCpLast24(): Promise<LoadSeries>; updateEmail(email: string): Promise<void> }
  /** Partner program: loaded together with the customer. */
  partner: { loadPartnerInfo(): Promise<unknown> }
  /** Account settings: whether to urge for a second factor. */
  securityBanner: { loadData(): Promise<unknown> }
  /** Account settings: whether Telegram notifications are on. */
  telegramSettings: { readonly isEnabled: boolean }

  /** The cloud console's menu, opened from the bottom bar on narrow screens. */
  cloudMenu: Component
  /** The floating terminal of the hosting account; gets `isTerminalButtonVisible`. */
  terminal: Component
  /** Promotions: offers cloud customers help with their servers, above the support section. */
  serverAdministrationOffer: Component
  /** Promotions: the banner of New Year 2026; it knows itself for whom it shows. */
  newYear2026Banner: Component
  /** Promotions: offers a cloud database above the hosting's; it knows itself for whom it shows. */
  cloudDatabaseOffer: Component
  /** Account settings: the content of the dialog in which a new owner accepts the offer. */
  offerDialog: Component
  /** Confirms the access to a linked account whose password has changed; gets `account`, says `close` or `dismiss`. */
  linkedAccountPassword: Component
}

export interface Ticket {
  id?: string | number
  is_read?: boolean
  /** Oldest first. */
  post?: readonly { id?: string | number }[]
}
export interface BlockedSessionSummary {
  domain: string
  seconds: number
  times: number
}
interface SitesDoor {
  getPhpSessionBlockShortInfoItems(days?: number): Promise<BlockedSessionSummary[]>
  /** One of the fields is there, and none before the first answer. */
  readonly profilerGuiStage?: { installing?: unknown; not_installed?: unknown; error?: unknown; completed?: unknown }
  startProfilerGuiWatch(): unknown
}

export type SectionDoors = { [Name in keyof Doors]?: () => Promise<Doors[Name]> }

/** What a section has put behind a door. */
export async function openDoor<Name extends keyof Doors>(name: Name): Promise<Doors[Name]> {
  const load = sections.map(({ doors }) => doors?.[name]).find(Boolean) as SectionDoors[Name]
  if (!load) throw new Error(`No section opens the door ${name}`)
  return load()
}

/** The same for a screen, which is built first: absent until it has loaded. */
export function useDoor<Name extends keyof Doors>(name: Name): Readonly<ShallowRef<Doors[Name] | undefined>> {
  const door = shallowRef<Doors[Name]>()
  nextTask()
    .then(() => openDoor(name))
    .then(
      (opened) => (door.value = opened),
      (error: unknown) => console.warn(`[shell] ${name} did not load:`, error),
    )
  return door
}

/*
 * Reads the pins of all kinds side by side and joins them into one snapshot. A kind whose list
 * fails is left out and the result marked partial. Project names and avatars are fetched
 * afterwards, because the items decide which are needed.
 */
import { ifSoon } from '@/core/async/ifSoon'
import { outcomeOf } from '@/core/changes/outcome'
import { oneOf } from '@/core/listLanguage'
import { spareOptions } from '@/core/transport/requestPresets'
import type { RequestOptions } from '@/service-definitions/request'
import { useEntityAvatar } from '../avatars/useEntityAvatar'
import { listProjects } from '../projects/projectRequests'
import { loadPinKinds, type Pin, type PinKind } from './pinKinds'

export interface Pins {
  /** The kinds of pins that this customer can have. */
  kinds: PinKind[]
  items: Pin[]
  /** The names of the projects that hold pinned items, by id. */
  projectNames: Record<string, string>
  /** A product's list did not come: its pins are missing. */
  isPartial?: boolean
}

/** A name that can't be read is no failure: the row does without. */
export async function readProjectNames(ids: string[], options: RequestOptions): Promise<Pins['projectNames']> {
  // With no ids there is nothing to filter by, so no request is sent.
  if (!ids.length) return {}
  const reply = await listProjects({ filter: oneOf('id', [...new Set(ids)]) }, { ...options, ...spareOptions() }).catch(
    () => undefined,
  )
  return Object.fromEntries((reply?.items ?? []).map(({ id, name }) => [id, name]))
}

export async function readPins(options: RequestOptions): Promise<Pins> {
  const kinds = await loadPinKinds()
  // `allSettled` lets the other lists through when one is rejected.
  const lists = await Promise.allSettled(kinds.map((kind) => kind.listPinned(options)))
  const failures = lists.flatMap((list) => (list.status === 'rejected' ? [list.reason as unknown] : []))
  const interruption = failures.find((failure) => outcomeOf(failure) === 'left')
  // An interrupted read throws even if some lists came. Otherwise it takes the failure of every
  // kind: of three, two failures give a partial result, three throw the first.
  if (interruption || failures.length === kinds.length) throw interruption ?? failures[0]
  const items = lists.flatMap((list) => (list.status === 'fulfilled' ? list.value : [])).filter((item) => item.isPinned)

  const pinnedProjects = items.filter(({ type }) => type === 'PROJECT')
  const known = Object.fromEntries(pinnedProjects.map(({ id, displayName }) => [id, displayName]))
  // Skips items without a project and projects that are pinned themselves, whose names have just
  // come with their pins.
  const unknown = items.map(({ projectId }) => projectId).filter((id) => id && !(id in known))
  const withAvatars = items.flatMap(({ avatarType, id }) => (avatarType ? [{ type: avatarType, id }] : []))
  const [others] = await Promise.all([
    readProjectNames(unknown, options),
    ifSoon(useEntityAvatar().loadAvatars(withAvatars)),
  ])
  return { kinds, items, projectNames: { ...known, ...others }, isPartial: failures.length > 0 }
}

/** The list of projects, among which stands the card that creates one. */
import { search } from '@/core/listLanguage'
import { createServiceClient } from '@/core/transport/clients'
import { freshReadOptions } from '@/core/transport/requestPresets'
import type { Project } from '@/service-definitions/cloud.v1'
import { ProjectServiceHttpClient, UiServiceHttpClient } from '@/service-definitions/cloudProtected.v1'
import type { RequestOptions } from '@/service-definitions/request'
import { mergePagedSources, type PagedSource } from '../../lists/mergePagedSources'
import { useDisplayRank } from '../../ranks/displayRank'
import { listProjects } from '../projectRequests'

export type ListEntry =
  | (Project & { type: 'PROJECT' })
  | { type: 'CREATE-NEW-PROJECT'; id: string; display_rank?: string }
interface ListChoice {
  text: string
  /** How many pages are shown, from the first on. */
  pages: number
}

const pageSize = 20
const { comparator, maxRank } = useDisplayRank()
export const byRank = (a: ListEntry, b: ListEntry) => comparator(a.display_rank, b.display_rank)

async function readCreateCard(options: RequestOptions): Promise<ListEntry> {
  const reply = await createServiceClient(UiServiceHttpClient)
    .getDisplayRank({ list_id: 'projects' }, options)
    .catch(() => undefined)
  const stored = reply?.ui_component?.[0]
  return { type: 'CREATE-NEW-PROJECT', id: stored?.component_id ?? '', display_rank: stored?.display_rank || maxRank }
}

export async function readEntries(options: RequestOptions, { text, pages }: ListChoice) {
  const filter = search(['name', 'description'], text) || undefined
  const sources: PagedSource<ListEntry>[] = [
    {
      key: 'projects',
      async request(page) {
        const { items, totalCount } = await listProjects({ ...page, filter, sort: 'display_rank.projects' }, options)
        return { items: items.map((project) => ({ ...project, type: 'PROJECT' })), totalCount }
      },
    },
    { key: 'project-create-new', request: async () => ({ items: [await readCreateCard(options)], totalCount: 1 }) },
  ]
  const { items, totalCount } = await mergePagedSources({
    sources,
    pageSize: pages * pageSize,
    chunkSize: 2 * pageSize,
    sortComparator: (a, b) => byRank(a.raw, b.raw),
  })
  return { items, totalCount }
}

export interface Drop {
  entry: ListEntry
  above?: ListEntry
  below?: ListEntry
}

/** The ranks between which an entry was dropped, as they are now. */
export async function readNeighbourRanks(choice: ListChoice, { above, below }: Drop) {
  // Below the last shown entry may stand one that is not loaded yet.
  const { items } = await readEntries(freshReadOptions(), { ...choice, pages: choice.pages + (below ? 0 : 1) })
  const rankOf = (neighbour?: ListEntry) => items.find(({ id }) => id === neighbour?.id)?.display_rank ?? ''
  return { after_rank: rankOf(above), before_rank: rankOf(below ?? items[choice.pages * pageSize]) }
}

export function saveRank({ type, id }: ListEntry, ranks: Awaited<ReturnType<typeof readNeighbourRanks>>) {
  const update = { list_id: 'projects' as const, ...ranks }
  return type === 'PROJECT'
    ? createServiceClient(ProjectServiceHttpClient).updateProjectDisplayRank({ project_id: id, ...update })
    : createServiceClient(UiServiceHttpClient).updateDisplayRank({ component_id: id, ...update })
}

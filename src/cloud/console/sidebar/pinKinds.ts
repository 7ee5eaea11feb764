/** Projects and the sidebar's categories are pinned and ordered as the products' records are. */
import { accept, RefusalError } from '@/core/errors/refusals'
import { equals } from '@/core/listLanguage'
import { t } from '@/core/text/i18n'
import { createServiceClient } from '@/core/transport/clients'
import { ProjectServiceHttpClient, UiServiceHttpClient } from '@/service-definitions/cloudProtected.v1'
import type { RequestOptions } from '@/service-definitions/request'
import type { CloudEntity, EntityKind, EntityKindType } from '../products/cloudProduct'
import { loadEntityKind, loadEntityKinds } from '../products/cloudProducts'
import { defaultProjectPicture, listProjects, projectClient, projectPath } from '../projects/projectRequests'
import { useDisplayRank } from '../ranks/displayRank'
import { sidebarCategories } from './categories'

export type PinnedItemType = EntityKindType | 'PROJECT' | 'CATEGORY'
/**
 * Has the fields of a product's record, so pins of different kinds can stand in one list.
 */
export type Pin = Omit<CloudEntity, 'type'> & { type: PinnedItemType }
export type PinId = Pick<Pin, 'type' | 'id'>

/**
 * Ids are unique only within a kind, so the type is part of the key: `VPS` and `7` give `VPS:7`.
 */
export const keyOfPin = ({ type, id }: PinId) => `${type}:${id}`

/**
 * What the sidebar store needs of a kind to list, look up, pin and rank its items. The kinds of
 * products are used through this same shape, so the store needs no branch for each product.
 */
export interface PinKind extends Pick<EntityKind, 'setPinned' | 'updateRank' | 'pinnedText' | 'unpinnedText'> {
  type: PinnedItemType
  /**
   * Without one, as for categories, the store reads a changed item again by itself and tells the
   * other tabs.
   */
  busTopic?: EntityKind['busTopic'] | 'cloud.project'
  changeOf?: EntityKind['changeOf']
  listPinned(options?: RequestOptions): Promise<Pin[]>
  /**
   * Gives undefined for an item that isn't found; the store then takes its pin away.
   */
  find(id: string, options?: RequestOptions): Promise<Pin | undefined>
}

/**
 * Serves both the list and the lookup of one project, which differ only in the filter, so both
 * give pins of the same form.
 */
async function projectPins(filter: string, options?: RequestOptions) {
  const { items } = await listProjects({ filter, sort: 'display_rank.pin' }, options)
  return items.map((project): Pin => ({
    id: project.id,
    type: 'PROJECT',
    avatarType: 'PROJECT',
    displayName: project.name ?? '',
    icon: defaultProjectPicture,
    icon2x: defaultProjectPicture,
    href: projectPath(project.id),
    slug: project.id,
    projectId: '',
    isPinned: !!project.ui_pinned,
    displayRank: project.display_rank ?? '',
    pinnedAt: project.ui_pin_changed_at ?? '',
  }))
}

const projectKind: PinKind = {
  type: 'PROJECT',
  busTopic: 'cloud.project',
  listPinned: (options) => projectPins(equals('ui_pinned', true), options),
  // The filter doesn't ask for a pinned project, so the one found may be unpinned; `isPinned`
  // tells.
  find: async (id, options) => (await projectPins(equals('id', id), options))[0],
  async setPinned(project_id, ui_pinned, after_rank) {
    await accept(projectClient().changePinned({ project_id, ui_pinned, after_rank }), 'project')
  },
  pinnedText: () => t('Проект успешно закреплен'),
  unpinnedText: () => t('Проект успешно откреплен'),
  updateRank: async (project_id, update) =>
    accept(
      createServiceClient(ProjectServiceHttpClient).updateProjectDisplayRank({ project_id, ...update }),
      'display_rank',
    ),
}

const ui = () => createServiceClient(UiServiceHttpClient)

/**
 * The settings say which categories are pinned, while their ranks come from a separate list. Both
 * are asked for at once, and if either fails, so does the whole read.
 */
async function categoryPins(options?: RequestOptions) {
  const [{ settings }, { ui_component: ranks = [] }] = await Promise.all([
    ui().getSettings({}, options),
    ui().getDisplayRank({ list_id: 'pin' }, options),
  ])
  const catalogue = sidebarCategories()
  // Drops ids that the catalogue lacks, as the lookups below would throw on them: of `cdn` and
  // `unknown`, only `cdn` stays. `Object.hasOwn` also keeps out names that every object inherits,
  // such as `constructor`.
  const known = (settings?.menu?.pinned_category ?? []).filter(({ id }) => Object.hasOwn(catalogue, id))
  return known.map(({ id, pinned_at = '' }): Pin => ({
    id,
    type: 'CATEGORY',
    displayName: catalogue[id].title,
    icon: catalogue[id].icon,
    icon2x: catalogue[id].icon,
    href: catalogue[id].href,
    slug: '',
    projectId: '',
    isPinned: true,
    displayRank: ranks.find(({ component_id }) => component_id === id)?.display_rank || useDisplayRank().minRank,
    pinnedAt: pinned_at,
  }))
}

const categoryKind: PinKind = {
  type: 'CATEGORY',
  listPinned: categoryPins,
  // Looks among pinned categories only, so undefined here also means that the category is not
  // pinned.
  find: async (id, options) => (await categoryPins(options)).find((pin) => pin.id === id),
  async setPinned(id, ui_pinned, after_rank) {
    await accept(ui().changeCategoryPinned({ id, ui_pinned, after_rank }), 'menu')
  },
  pinnedText: () => t('Раздел успешно прикреплен'),
  unpinnedText: () => t('Раздел успешно откреплен'),
  updateRank: (component_id, update) => accept(ui().updateDisplayRank({ component_id, ...update }), 'display_rank'),
}

/** Pinned items of equal rank stand in this order. */
export const loadPinKinds = async (): Promise<PinKind[]> => [projectKind, categoryKind, ...(await loadEntityKinds())]

export async function loadPinKind(type: PinnedItemType): Promise<PinKind> {
  // The two kinds defined here are tried first, so pinning a project or a category doesn't wait
  // for a product's kind to load.
  const kind = [projectKind, categoryKind].find((known) => known.type === type) ?? (await loadEntityKind(type))
  if (!kind) throw new RefusalError()
  return kind
}

/*
 * Describes the calls that store how a customer arranges the cloud section: the order of items,
 * pinned categories, the last visited page and the view of a component. A move is sent as a
 * `RankUpdate`, joined with the id of a project, a service or a component, and the answer may
 * bring the item's `display_rank`. The ranks are texts that the server hands out, so callers pass
 * on those of the neighbours and do not compute one.
 */
import { defineService, get, post, put, type Empty } from './defineService'

export type RankListId = 'pin' | 'projects'
/** The ranks of the items that will stand above and below the moved one; empty at either end of the list. */
export interface RankUpdate {
  /**
   * Fills the path in `updateDisplayRank` of `UiServiceHttpClient`; the project and service paths
   * have no place for it.
   */
  list_id: RankListId
  /**
   * To stand first, an item sends this empty and the rank of the former first item as
   * `before_rank`.
   */
  after_rank: string
  before_rank: string
}
export interface RankReply {
  display_rank?: string
}

export class ProjectServiceHttpClient extends defineService(
  'zorun.cloudProtected.v1.project.ProjectServiceHttpClient',
  {
    updateProjectDisplayRank: post<RankUpdate & { project_id: string }, RankReply>(
      '/v1/cloud-protected/projects/{project_id}/display-rank',
    ),
  },
) {}

export class ServiceServiceHttpClient extends defineService(
  'zorun.cloudProtected.v1.service.ServiceServiceHttpClient',
  {
    updateServiceDisplayRank: post<RankUpdate & { service_id: string }, RankReply>(
      '/v1/cloud-protected/services/{service_id}/display-rank',
    ),
  },
) {}

export interface CloudMenu {
  pinned_category?: { id: string; pinned_at?: string }[]
}
export interface ComponentView {
  component_id: string
  /**
   * May be absent when settings are read, but `changeViewType` takes `Required<ComponentView>`, so
   * a change has to name a view.
   */
  view_type?: 'table' | 'cards'
}
export interface CloudUiSettings {
  menu?: CloudMenu
  component_settings?: { component_view?: ComponentView[] }
}
/** What has a rank without being a service: a pinned category, the tile that creates a project. */
export interface UiComponentRank {
  component_id: string
  display_rank?: string
}

export class UiServiceHttpClient extends defineService('zorun.cloudProtected.v1.ui.UiServiceHttpClient', {
  getSettings: get<Empty, { settings?: CloudUiSettings }>('/v1/cloud/ui/settings'),
  changeCategoryPinned: put<{ id: string; ui_pinned: boolean; after_rank?: string }, { menu?: CloudMenu }>(
    '/v1/cloud/ui/category/{id}/pin',
  ),
  getLastVisitedPage: get<Empty, { page?: string }>('/v1/cloud/ui/last-visited-page'),
  setLastVisitedPage: put<{ page: string }, object>('/v1/cloud/ui/last-visited-page'),
  changeViewType: put<Required<ComponentView>, object>('/v1/cloud/ui/component/{component_id}/view'),
  getDisplayRank: get<{ list_id: RankListId }, { ui_component?: UiComponentRank[] }>(
    '/v1/cloud/ui/display-rank/{list_id}',
  ),
  updateDisplayRank: post<RankUpdate & { component_id: string }, RankReply>('/v1/cloud/ui/display-rank/{list_id}'),
}) {}

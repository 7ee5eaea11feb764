/** How the customer has arranged the cloud console. */
import {
  ProjectServiceHttpClient,
  ServiceServiceHttpClient,
  UiServiceHttpClient,
  type ComponentView,
  type UiComponentRank,
} from '@/service-definitions/cloudProtected.v1'
import { startsWithCloud } from '../cloud/account'
import { findProject } from '../cloud/projects'
import { move, pinnedAt, setPinned, type Pinnable } from '../cloud/ranks'
import { announceService, findService } from '../cloud/services'
import { implement } from '../server/implement'
import { worldState, type World } from '../server/world'

const ui = worldState((world) => ({
  categories: new Map<string, Pinnable>(startsWithCloud(world) ? [['monitoring', pinnedAt()]] : []),
  createTile: { component_id: 'create-new-project', display_rank: '1' } as UiComponentRank,
  views: new Map<string, ComponentView>(),
  lastVisitedPage: '',
}))

const pinnedCategories = (world: World) => [...ui(world).categories].filter(([, pin]) => pin.ui_pinned)
const menuOf = (world: World) => ({
  pinned_category: pinnedCategories(world).map(([id, pin]) => ({ id, pinned_at: pin.ui_pin_changed_at })),
})

export default [
  ...implement(ProjectServiceHttpClient, {
    updateProjectDisplayRank(request, world, call) {
      const project = findProject(world, request.project_id) ?? call.fail(404)
      return move(request.list_id === 'pin' ? project : project.inList, request)
    },
  }),
  ...implement(ServiceServiceHttpClient, {
    updateServiceDisplayRank(request, world, call) {
      const service = findService(world, request.service_id) ?? call.fail(404)
      const reply = move(service, request)
      announceService(world, service, 'updated')
      return reply
    },
  }),
  ...implement(UiServiceHttpClient, {
    getSettings: (_, world) => ({
      settings: { menu: menuOf(world), component_settings: { component_view: [...ui(world).views.values()] } },
    }),
    changeCategoryPinned({ id, ui_pinned, after_rank }, world) {
      const pin = {}
      setPinned(pin, ui_pinned, after_rank)
      ui(world).categories.set(id, pin)
      return { menu: menuOf(world) }
    },
    changeViewType({ component_id, view_type }, world) {
      ui(world).views.set(component_id, { component_id, view_type })
      return {}
    },
    getLastVisitedPage: (_, world) => ({ page: ui(world).lastVisitedPage }),
    setLastVisitedPage({ page }, world) {
      ui(world).lastVisitedPage = page
      return {}
    },
    getDisplayRank: ({ list_id }, world) => ({
      ui_component:
        list_id === 'pin'
          ? pinnedCategories(world).map(([component_id, { display_rank }]) => ({ component_id, display_rank }))
          : [ui(world).createTile],
    }),
    updateDisplayRank(request, world, call) {
      const { categories, createTile } = ui(world)
      const component = request.list_id === 'pin' ? categories.get(request.component_id) : createTile
      return move(component ?? call.fail(404), request)
    },
  }),
]

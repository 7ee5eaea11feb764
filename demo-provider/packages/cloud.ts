/** Cloud services of every kind, and the projects that hold them. */
import {
  CloudServiceHttpClient,
  ProjectServiceHttpClient,
  type CreateServiceRequest,
  type Project,
  type Service,
} from '@/service-definitions/cloud.v1'
import { canAfford, isBlocked, isValidDescription, isValidName, removeFrom, slugOf } from '../cloud/account'
import { listOf, ownFields, type Fields } from '../cloud/listLanguage'
import { findProject, membersOf, newProject, projectIds, projects, type StoredProject } from '../cloud/projects'
import { pinFields, setPinned } from '../cloud/ranks'
import { newService, type ServiceKind } from '../cloud/serviceKind'
import { announceService, findService, kindOf, serviceFields, serviceKinds, services } from '../cloud/services'
import { implement, refuse } from '../server/implement'
import { startJob } from '../server/jobs'
import type { World } from '../server/world'

/**
 * The change is applied before the announcement, so listeners are told of the new state. Without a
 * change it only announces what the caller has already altered.
 */
function changed(world: World, service: Service, change: Partial<Service> = {}) {
  Object.assign(service, change)
  announceService(world, service, 'updated')
  return { service }
}

/** The new record, or the code of the refusal. */
function orderedService(world: World, kind: ServiceKind, order: CreateServiceRequest): Service | string {
  // The lookup result is judged only after the block check, so a blocked account gets
  // SERVICE_DISABLED even for an unknown configuration. The order of these tests decides which
  // code is reported when several things are wrong.
  const configuration = kind.configurations.find(({ id }) => id === order.configuration_id)
  // An empty or missing project means the default one, which must still be found below.
  const project_id = order.project_id || projectIds.default
  if (isBlocked(world)) return 'SERVICE_DISABLED'
  if (!configuration) return 'CONFIGURATION_NOT_FOUND'
  if (!isValidName(order.display_name)) return 'INVALID_DISPLAY_NAME'
  if (!isValidDescription(order.description)) return 'INVALID_DESCRIPTION'
  if (!findProject(world, project_id)) return 'PROJECT_NOT_FOUND'
  // The kind checks its own part of the order after the common tests, and answers with a refusal
  // code or with its extra fields. Those are spread last into the record, so they win over the
  // common values.
  const own = kind.create(order, configuration, world)
  if (typeof own === 'string') return own
  const service = newService(order.display_name, configuration, 0, {
    slug: slugOf(order.display_name, services(world)),
    description: order.description ?? '',
    status: 'CREATING',
    project_id,
    ...own,
  })
  // Comes last because the price is known only from the finished record. A kind's neededBalance
  // takes the place of the daily price, even when it is 0. The record is not in the world's list
  // yet; create puts it there.
  return canAfford(world, kind.neededBalance ?? service.price_day) ? service : 'INSUFFICIENT_FUNDS'
}

const projectFields: Fields<StoredProject> = {
  ...ownFields('id', 'name', 'description'),
  ...pinFields,
  'display_rank.projects': (project) => project.inList.display_rank,
}
/**
 * Strips the internal inList. When the list is sorted by display_rank.projects, the values of
 * inList replace the project's own, so the rank the client sees is the one that ordered the page.
 */
const toProject = ({ inList, ...project }: StoredProject, sort = ''): Project =>
  sort.startsWith('display_rank.projects') ? { ...project, ...inList } : project

/**
 * Gives undefined for an acceptable project, which lets callers chain with ?? or test the result.
 * The lengths are limits on top of the shared rules: a name of 20 characters passes, one of 21 is
 * refused.
 */
function refuseProject({ name, description = '' }: Pick<Project, 'name' | 'description'>) {
  if (!isValidName(name) || name.length > 20) return refuse('INVALID_PROJECT_NAME')
  return isValidDescription(description) && description.length <= 40 ? undefined : refuse('INVALID_PROJECT_DESCRIPTION')
}

export default [
  ...implement(CloudServiceHttpClient, {
    // Kinds that ask for a balance show zero prices over their configuration's own; for other
    // kinds the spread adds nothing.
    getConfigurationList: () => ({
      configuration: serviceKinds().flatMap(({ configurations, neededBalance }) =>
        configurations.map((own) => ({ ...own, ...(neededBalance && { price_day: 0, price_month: 0 }) })),
      ),
    }),
    getList(request, world, call) {
      const { items, total } = listOf(services(world), request, serviceFields(), call)
      return { service: items, total_count: total }
    },
    get: ({ service_id }, world, call) => ({ service: findService(world, service_id) ?? call.fail(404) }),
    create(order, world, call) {
      // The kind is told by which parameter block the order carries: key 'mysql' looks for
      // mysql_params, and its refusal goes out as mysql_error. The first match wins, and an order
      // with no known block fails with 400.
      const kind = serviceKinds().find(({ key }) => order[`${key}_params`]) ?? call.fail(400)
      const service = orderedService(world, kind, order)
      if (typeof service === 'string')
        return { [`${kind.key}_error`]: kind.refusalOf?.(service, order, world) ?? { code: service } }
      setPinned(service, order.ui_pinned, order.ui_pinned_after_rank)
      services(world).unshift(service)
      // The kind's hook runs once the service is in the list, so it can be found there, and before
      // anyone is told of it.
      kind.ordered?.(service, order, world)
      announceService(world, service, 'created')
      // The reply shows the service as CREATING; about 8 seconds later this callback alters the
      // same object and announces the new status.
      startJob(world, 8_000, () => {
        service.status = 'RUNNING'
        announceService(world, service, 'status.updated')
      })
      return { service }
    },
    update({ service_id, display_name, description }, world, call) {
      const service = findService(world, service_id) ?? call.fail(404)
      if (!isValidName(display_name)) return refuse('INVALID_DISPLAY_NAME')
      if (!isValidDescription(description)) return refuse('INVALID_DESCRIPTION')
      // The service itself is left out, so its present slug does not count as taken when the name
      // stays the same.
      const others = services(world).filter((other) => other !== service)
      const slug = kindOf(service).keepsSlug ? service.slug : slugOf(display_name, others)
      // A missing description keeps the old one, while an empty text clears it.
      return changed(world, service, { display_name, description: description ?? service.description, slug })
    },
    remove({ service_id }, world, call) {
      const service = findService(world, service_id) ?? call.fail(404)
      removeFrom(services(world), service)
      announceService(world, service, 'removed')
      return { success: true }
    },
    changeConfiguration({ service_id, configuration_id }, world, call) {
      const service = findService(world, service_id) ?? call.fail(404)
      const configuration = kindOf(service).configurations.find(({ id }) => id === configuration_id)
      if (isBlocked(world) || !service.manage_enabled) return refuse('SERVICE_DISABLED')
      if (!['RUNNING', 'STOPPED'].includes(service.status!) || service.restoring) return refuse('INVALID_STATE')
      // An unknown id leaves configuration undefined and fails this same test, so the code below
      // can rely on having one.
      if (configuration?.type !== service.type) return refuse('INVALID_CONFIGURATION')
      // With a daily price of 0 both prices come from the service itself, so the balance is tested
      // against 0 and the job later writes the old prices back.
      const { price_day, price_month } = service.price_day ? configuration : service // a free service stays free
      if (!canAfford(world, price_day)) return refuse('INSUFFICIENT_FUNDS')
      // The configuration and its prices change only when the job ends; until then the record
      // shows the old ones. A stopped service also ends up RUNNING.
      startJob(world, 10_000, () => {
        Object.assign(service, { status: 'RUNNING', configuration_id, price_day, price_month })
        kindOf(service).reconfigured?.(service, configuration)
        announceService(world, service, 'configuration.changed')
      })
      // This status makes a second change fail with INVALID_STATE until the job is done.
      return changed(world, service, { status: 'RECONFIGURING' })
    },
    changePinned({ service_id, ui_pinned, after_rank }, world, call) {
      const service = findService(world, service_id) ?? call.fail(404)
      setPinned(service, ui_pinned, after_rank)
      return changed(world, service)
    },
    bindProject({ service_id, project_id }, world, call) {
      const service = findService(world, service_id) ?? call.fail(404)
      if (isBlocked(world)) return refuse('SERVICE_DISABLED')
      return findProject(world, project_id) ? changed(world, service, { project_id }) : refuse('PROJECT_NOT_FOUND')
    },
  }),

  ...implement(ProjectServiceHttpClient, {
    getList(request, world, call) {
      const { items, total } = listOf(projects(world), request, projectFields, call)
      return { page: { projects: items.map((project) => toProject(project, request.sort)), total_count: total } }
    },
    create({ name, description }, world) {
      const refused = refuseProject({ name, description })
      if (refused) return refused
      const rankOf = ({ inList }: StoredProject) => inList.display_rank ?? ''
      // Without a starting value reduce throws on an empty list, so there must be at least one
      // project; remove keeps the default one for that. Ranks compare as text, where '9' is above
      // '10', and a missing rank sorts lowest. The project found is handed to newProject.
      const last = projects(world).reduce((a, b) => (rankOf(a) > rankOf(b) ? a : b))
      const project = newProject(name, last, { description })
      projects(world).push(project)
      return { project: toProject(project) }
    },
    update({ project_id, name, description }, world, call) {
      const project = findProject(world, project_id) ?? call.fail(404)
      // The assignment stands to the right of ??, so a refused request leaves the stored project
      // untouched.
      return (
        refuseProject({ name, description }) ?? { project: toProject(Object.assign(project, { name, description })) }
      )
    },
    remove({ project_id }, world, call) {
      const project = findProject(world, project_id) ?? call.fail(404)
      if (project.is_default) return refuse('CANNOT_DELETE_DEFAULT_PROJECT')
      // Members move to the default project before theirs is removed, so that no service points at
      // a project that is gone.
      for (const member of membersOf(world, project)) member.project_id = projectIds.default
      removeFrom(projects(world), project)
      return { success: true }
    },
    changePinned({ project_id, ui_pinned, after_rank }, world, call) {
      const project = findProject(world, project_id) ?? call.fail(404)
      setPinned(project, ui_pinned, after_rank)
      return { project: toProject(project) }
    },
  }),
]

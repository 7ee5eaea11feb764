/** The one table of a world's cloud services. Each file in `kinds` adds its own. */
import type { Service } from '@/service-definitions/cloud.v1'
import { sendEvent } from '../server/live'
import { worldState, type World } from '../server/world'
import { startsWithCloud } from './account'
import { ownFields, type Fields } from './listLanguage'
import { belongToProjects } from './projects'
import { pinFields } from './ranks'
import type { ServiceKind } from './serviceKind'

// Read on use: the kinds import this file in their turn.
const modules = import.meta.glob<{ default: ServiceKind }>('./kinds/*.ts', { eager: true })
/**
 * A function and not a constant, so that the modules' exports are read only once someone asks,
 * when the circular imports have settled.
 */
export const serviceKinds = () => Object.values(modules).map((module) => module.default)

/**
 * Goes by the types of the configurations on offer, not by the kind's key. The type must belong to
 * some kind, as the result isn't checked.
 */
export const kindOf = ({ type }: Pick<Service, 'type'>) =>
  serviceKinds().find((kind) => kind.configurations.some((configuration) => configuration.type === type))!

export const services = worldState((world): Service[] =>
  startsWithCloud(world) ? serviceKinds().flatMap((kind) => kind.seed(world)) : [],
)
belongToProjects(services)

export const findService = (world: World, id: unknown) => services(world).find((service) => service.id === id)

/**
 * Kinds without fields of their own give undefined, which Object.assign skips. A kind's field
 * replaces a common one of the same name.
 */
export const serviceFields = (): Fields<Service> =>
  Object.assign(
    ownFields('id', 'slug', 'type', 'status', 'region', 'project_id', 'created_at', 'monitorable_resources'),
    ownFields('display_name', 'description', 'ip'),
    pinFields,
    ...serviceKinds().map((kind) => kind.fields),
  )

type Change = 'created' | 'updated' | 'removed' | 'status.updated' | 'configuration.changed'
/**
 * The change completes the event's name, as in cloud.service.status.updated. Only the id is sent,
 * not the record.
 */
export const announceService = (world: World, { id }: Service, change: Change) =>
  void sendEvent(world, `cloud.service.${change}`, { service_id: id })

/** Container registries. A name or description such as "error:LIMIT_REACHED" makes the call fail with that code. */
import { randomBytes, randomUUID } from 'node:crypto'
import {
  ConfiguratorServiceHttpClient,
  RegistryServiceHttpClient,
  RepositoryServiceHttpClient,
  StatisticServiceHttpClient,
  TokenServiceHttpClient,
  type AccessMode,
  type CreateTokenRequest,
  type PageRequest,
  type RegistryErrorCode,
  type Tag,
  type Token,
  type TokenRole,
} from '@/service-definitions/registry.v1'
import { billedDaily } from '../account/customer'
import { isValidDescription, now, removeFrom, startsWithCloud } from '../cloud/account'
import { belongToProjects, findProject, projectIds } from '../cloud/projects'
import { move, setPinned } from '../cloud/ranks'
import {
  paginateList,
  SIM_PAGE_LIMIT_CONTENT,
  SIM_PAGE_LIMIT_REGISTRIES,
  type ListSettings,
} from '../cloud/registry/lists'
import {
  deleteContent,
  loginOf,
  newRegistry,
  priceIn,
  regions,
  registryRecord,
  repositoryRecord,
  runHousekeeping,
  usedBytes,
  type RegistryState,
  type StoredRegistry,
} from '../cloud/registry/records'
import { createSampleState } from '../cloud/registry/samples'
import { timesOf, valuesOf } from '../cloud/statistics'
import { dayMs } from '../server/dates'
import { implement, type Route } from '../server/implement'
import { sendEvent } from '../server/live'
import { worldState, type World } from '../server/world'

/**
 * These limits serve both the checks and the reply of getLimits, so what the panel is told and
 * what is enforced change together.
 */
const SIM_REGISTRY_LIMIT = 20
const SIM_TOKEN_LIMIT = 10
const SIM_TOKEN_LIFETIME_DAYS = 365
const SIM_ACCESS_MODES: AccessMode[] = ['PRIVATE', 'PUBLIC']
const SIM_TOKEN_ROLES: TokenRole[] = ['READ', 'WRITE', 'READ_WRITE']
/**
 * From 1 to 40 characters, the first a Latin letter or digit, the rest also underscores, dots or
 * hyphens.
 */
const TOKEN_NAME_PATTERN = /^[a-z\d][\w.-]{0,39}$/i

/**
 * A demo world passes 19 to createSampleState, one below the limit of registries; another world
 * that starts with a cloud passes 0. A world without one begins with empty lists.
 */
const state = worldState((world): RegistryState =>
  startsWithCloud(world)
    ? createSampleState(world.kind === 'demo' ? SIM_REGISTRY_LIMIT - 1 : 0)
    : { counters: { token: 0 }, registries: [] },
)
belongToProjects((world) => state(world).registries)
// The price is text in the record, and without Number the sum would join strings instead of
// adding.
billedDaily((world) =>
  state(world).registries.reduce((sum, stored) => sum + Number(registryRecord(world, stored).price_day), 0),
)

/**
 * A class of its own lets framed tell an expected refusal, which becomes a reply, from a real
 * error, which must go on.
 */
class Refused extends Error {
  code: RegistryErrorCode
  constructor(code: RegistryErrorCode, message: string) {
    super(message)
    this.code = code
  }
}
/**
 * The return type never lets this stand after ?? or in a conditional, where the other branch gives
 * the value. It works only inside routes wrapped by framed.
 */
function refuse(code: RegistryErrorCode, message: string): never {
  throw new Refused(code, message)
}

/** Time passes before each call, and its first failed check is the reply. */
const framed = (route: Route): Route => ({
  ...route,
  // Housekeeping runs first, so that the handler and its checks see the state as of now. The
  // handlers are plain functions that throw at once; a promise rejected later would slip past this
  // catch.
  handle(request, world, call) {
    runHousekeeping(state(world!))
    try {
      return route.handle(request, world, call)
    } catch (error) {
      if (error instanceof Refused) return { error: { code: error.code, message: error.message } }
      throw error
    }
  },
})

const done = { success: { success: true } }

/**
 * The whole text has to be the command, apart from spaces around it: "error:LIMIT_REACHED" works,
 * "my error:LIMIT_REACHED" does not. With several such texts the first argument wins.
 */
function refuseIfForced(...texts: (string | undefined)[]) {
  const code = texts.map((text = '') => /^error:([A-Z_]+)$/.exec(text.trim())?.[1]).find(Boolean)
  if (code) refuse(code as RegistryErrorCode, `Мок: принудительная ошибка ${code}`)
}

/**
 * The first failed check decides the code, so a malformed name is reported before a duplicate. The
 * others must not include the registry being renamed, or keeping its name would count as a
 * duplicate.
 */
function checkNames(others: StoredRegistry[], name = '', description = '') {
  const invalid = (code: RegistryErrorCode) => refuse(code, `Мок: ошибка валидации ${code}`)
  // From 1 to 25 characters after trimming, beginning with a letter or digit of any script. A
  // missing name becomes an empty one and fails here.
  if (!/^[\p{L}\d][\p{L}\d _.-]{0,24}$/u.test(name.trim())) invalid('INVALID_NAME')
  if (others.some((other) => other.name === name.trim())) invalid('NAME_ALREADY_EXISTS')
  if (description.length > 40 || !isValidDescription(description)) invalid('INVALID_DESCRIPTION')
}

/**
 * Asked before adding, so a list already at the limit is refused: with 20 registries the 21st is
 * not made.
 */
function checkLimit(list: unknown[], limit: number) {
  if (list.length >= limit) refuse('LIMIT_REACHED', `Достигнут лимит: ${limit} из ${limit}`)
}
function checkUnblocked(isBlocked: boolean) {
  if (isBlocked) refuse('REGISTRY_BLOCKED', 'Реестр заблокирован')
}
const offeredMode = (mode: AccessMode) =>
  SIM_ACCESS_MODES.includes(mode) ? mode : refuse('ACCESS_MODE_UNAVAILABLE', `Режим ${mode} недоступен`)
const knownProject = (world: World, id = '') =>
  findProject(world, id)?.id ?? refuse('PROJECT_NOT_FOUND', `Проект ${id} не найден`)

/**
 * Gives the stored registry itself, not a copy, so a change made by the caller lands in the state.
 */
const registryOf = (world: World, id: string) =>
  state(world).registries.find((registry) => registry.id === id) ??
  refuse('REGISTRY_NOT_FOUND', `Реестр ${id} не найден`)
const repositoryOf = ({ repositories }: StoredRegistry, name: string) =>
  repositories.find((repository) => repository.name === name) ??
  refuse('REPOSITORY_NOT_FOUND', `Репозиторий ${name} не найден`)

/**
 * For changes that a blocked registry does not allow. Renaming, pinning and deleting the registry
 * go through registryOf instead and stay possible.
 */
function unblockedRegistry(world: World, id: string) {
  const registry = registryOf(world, id)
  checkUnblocked(registry.status === 'BLOCKED')
  return registry
}

/** A registry that is blocked for lack of money may still be emptied. */
function contentToDelete(world: World, id: string, name: string) {
  // Looks at the reason and not at the status: only an administrative block stops the deletion of
  // repositories and tags.
  const registry = registryOf(world, id)
  checkUnblocked(registry.block_reason === 'ADMINISTRATIVE')
  return { registry, repository: repositoryOf(registry, name) }
}

/**
 * A string from paginateList is an error code and anything else is the page, so the kind of the
 * result has to be checked before it is used.
 */
function pageOf<Entry>(entries: Entry[], request: PageRequest, settings: ListSettings<Entry>) {
  const page = paginateList(entries, request, settings)
  return typeof page === 'string' ? refuse(page, `Мок: ошибка списка ${page}`) : page
}

/** Tells of the change, and gives the reply with the record. */
function announce(world: World, registry: StoredRegistry, change = 'updated') {
  // Call this after the change is made, because the record in the reply is built from the registry
  // as it stands. The event carries only the id.
  sendEvent(world, `cloud.registry.registry.${change}`, { id: registry.id })
  return { registry: registryRecord(world, registry) }
}

function expiryOf({ never_expires, expires_at = '' }: CreateTokenRequest) {
  // A missing or unreadable date gives NaN here, and the checks below are written with that in
  // mind.
  const lifetime = Date.parse(expires_at) - Date.now()
  // A token without an end must not bring a date, and any other needs one in the future. The form
  // !(lifetime > 0) also catches NaN, which lifetime <= 0 would let through.
  if (never_expires ? expires_at : !(lifetime > 0)) refuse('INVALID_EXPIRATION', 'Некорректный срок действия')
  // A date 400 days ahead passes the check above and fails here. For a token without an end
  // lifetime is NaN, the comparison is false, and it goes on.
  if (lifetime > SIM_TOKEN_LIFETIME_DAYS * dayMs)
    refuse('EXPIRATION_LIMIT_EXCEEDED', `Срок действия больше ${SIM_TOKEN_LIFETIME_DAYS} дней`)
  // An empty string stands for a token that never expires, so a reader of the field must not parse
  // it blindly.
  return never_expires ? '' : new Date(expires_at).toISOString()
}

const registryRoutes = implement(RegistryServiceHttpClient, {
  // The fields not named here are gathered in pin, from which the pinning below takes what it
  // needs.
  createRegistry({ name, description = '', region, access_mode, project_id, ...pin }, world) {
    const { registries } = state(world)
    // A forced error comes before the real checks, so it can be had even when the list is full.
    refuseIfForced(name, description)
    checkLimit(registries, SIM_REGISTRY_LIMIT)
    checkNames(registries, name, description)
    // Without a region the first available one is taken. A named region that exists but is not
    // available is not found either, and ends as REGION_NOT_FOUND.
    const place = regions.find(({ id, available }) => available && (!region || id === region))
    // Region, mode and project are all settled while the arguments are built, so a refusal leaves
    // nothing behind in the list.
    const registry = newRegistry(randomUUID(), name.trim(), {
      description,
      region: place?.id ?? refuse('REGION_NOT_FOUND', `Регион ${region} недоступен`),
      access_mode: offeredMode(!access_mode || access_mode === 'ACCESS_MODE_UNSPECIFIED' ? 'PRIVATE' : access_mode),
      project_id: knownProject(world, project_id || projectIds.default),
    })
    setPinned(registry, !!pin.ui_pinned, pin.ui_pinned_after_rank, pin.ui_pinned_before_rank)
    registries.push(registry)
    return announce(world, registry, 'created')
  },
  getRegistry: ({ registry_id }, world) => ({ registry: registryRecord(world, registryOf(world, registry_id)) }),
  listRegistries(request, world) {
    // Search and sorting work on the finished records, so the names given below must be fields of
    // a record. All are built before the page is cut.
    const records = state(world).registries.map((registry) => registryRecord(world, registry))
    const { items, ...page } = pageOf(records, request, {
      fields: ['id', 'name', 'description', 'region', 'status', 'access_mode', 'host', 'project_id', 'ui_pinned'],
      sortKeys: ['id', 'name', 'created_at', 'status', 'used_bytes', 'ui_pin_changed_at', 'display_rank'],
      defaultSort: 'id asc',
      largestPage: SIM_PAGE_LIMIT_REGISTRIES,
    })
    return { registry_list: { registry: items, ...page } }
  },
  // A description left out is saved as an empty one, so a caller who changes only the name has to
  // send the old description along.
  updateRegistry({ registry_id, name, description = '' }, world) {
    const registry = registryOf(world, registry_id)
    const others = state(world).registries.filter((other) => other !== registry)
    // Only the name is tried for a forced error here; getStatistic is the one that reads the
    // stored description for it.
    refuseIfForced(name)
    checkNames(others, name, description)
    return announce(world, Object.assign(registry, { name: name.trim(), description }))
  },
  deleteRegistry({ registry_id }, world) {
    // Found before it is removed, because announce still needs the registry for the id in its
    // event.
    const registry = registryOf(world, registry_id)
    removeFrom(state(world).registries, registry)
    announce(world, registry, 'removed')
    return done
  },
  updateAccessMode({ registry_id, access_mode }, world) {
    const registry = unblockedRegistry(world, registry_id)
    // At creation a missing mode means PRIVATE, but here it is refused, so that an incomplete
    // request does not change who has access.
    if (!access_mode || access_mode === 'ACCESS_MODE_UNSPECIFIED')
      refuse('INVALID_ACCESS_MODE', 'Режим доступа не передан')
    registry.access_mode = offeredMode(access_mode)
    return announce(world, registry)
  },
  updateProject({ registry_id, project_id }, world) {
    const registry = unblockedRegistry(world, registry_id)
    // An unknown project throws before the assignment, so the registry keeps its old one.
    registry.project_id = knownProject(world, project_id)
    announce(world, registry)
    return done
  },
  updateRegistryDisplayRank(request, world) {
    const registry = registryOf(world, request.registry_id)
    // Only a pinned registry has a place to be moved to; pin it with updatePinned first.
    if (!registry.ui_pinned) refuse('REGISTRY_NOT_PINNED', `Реестр ${registry.id} не закреплён`)
    const data = move(registry, request)
    announce(world, registry)
    return { data }
  },
  updatePinned({ registry_id, pinned, after_rank }, world) {
    const registry = registryOf(world, registry_id)
    setPinned(registry, pinned, after_rank)
    announce(world, registry)
    return {}
  },
})

const repositoryRoutes = implement(RepositoryServiceHttpClient, {
  listRepositories(request, world) {
    const records = registryOf(world, request.registry_id).repositories.map(repositoryRecord)
    const { items, ...page } = pageOf(records, request, {
      fields: ['name'],
      sortKeys: ['name', 'last_pushed_at'],
      defaultSort: 'name asc',
      largestPage: SIM_PAGE_LIMIT_CONTENT,
    })
    return { repository_list: { repository: items, ...page } }
  },
  deleteRepository(request, world) {
    const { registry, repository } = contentToDelete(world, request.registry_id, request.repository)
    // The removal is passed as a function for deleteContent to carry out, and deleteTag does the
    // same. Keep the change inside it instead of making it beforehand.
    deleteContent(registry, () => removeFrom(registry.repositories, repository))
    sendEvent(world, 'cloud.registry.repository.removed', { id: registry.id, repository: repository.name })
    return done
  },
  listTags(request, world) {
    const { tag } = repositoryOf(registryOf(world, request.registry_id), request.repository)
    // A tag has no platform of its own: the platforms of its manifests are joined with spaces, so
    // that a search for one of them finds the tag. Tags without manifests give an empty text.
    const { items, ...page } = pageOf<Tag>(tag, request, {
      fields: ['name', 'platform', 'pushed_by_token_name'],
      values: { platform: ({ manifest = [] }) => manifest.map(({ platform = '' }) => platform).join(' ') },
      sortKeys: ['name', 'pushed_at'],
      defaultSort: 'name asc',
      largestPage: SIM_PAGE_LIMIT_CONTENT,
    })
    return { tag_list: { tag: items, ...page } }
  },
  deleteTag(request, world) {
    const { registry, repository } = contentToDelete(world, request.registry_id, request.repository)
    const others = repository.tag.filter(({ name }) => name !== request.tag)
    // Nothing was filtered out, so there is no such tag. This has to be settled before
    // deleteContent, which would otherwise run for no change.
    if (others.length === repository.tag.length) refuse('TAG_NOT_FOUND', `Тег ${request.tag} не найден`)
    deleteContent(registry, () => (repository.tag = others))
    sendEvent(world, 'cloud.registry.tag.removed', { id: registry.id, repository: repository.name })
    return done
  },
})

const tokenRoutes = implement(TokenServiceHttpClient, {
  createToken(request, world) {
    // The list taken here is the registry's own, so the push below stores the token.
    const { id, tokens } = unblockedRegistry(world, request.registry_id)
    const { name = '' } = request
    refuseIfForced(name)
    // The name is not trimmed, unlike that of a registry: a space at either end makes it invalid.
    if (!TOKEN_NAME_PATTERN.test(name)) refuse('INVALID_NAME', 'Имя токена пустое или содержит недопустимые символы')
    if (tokens.some((other) => other.name === name)) refuse('NAME_ALREADY_EXISTS', `Токен ${name} уже есть`)
    // Comes after the checks of the name, so a bad or repeated name is reported even when the
    // registry already has its 10 tokens.
    checkLimit(tokens, SIM_TOKEN_LIMIT)
    const role = !request.role || request.role === 'ROLE_UNSPECIFIED' ? 'READ' : request.role
    if (!SIM_TOKEN_ROLES.includes(role)) refuse('ROLE_UNAVAILABLE', `Права ${role} недоступны`)
    // The last check that can refuse. The counter goes up only after it, so a refused request uses
    // up no number.
    const expires_at = expiryOf(request)
    const token: Token = {
      id: `tok-${++state(world).counters.token}`,
      name,
      login: loginOf(id, name),
      role,
      status: 'ACTIVE',
      expires_at,
      created_at: now(),
      last_used_at: '',
    }
    tokens.push(token)
    sendEvent(world, 'cloud.registry.token.created', { id })
    // The secret is in this reply alone: the stored token has no field for it, so it can't be
    // shown again. The 30 random bytes make 40 characters in base64url.
    return { created_token: { token, secret: randomBytes(30).toString('base64url') } }
  },
  listTokens(request, world) {
    // Works for a blocked registry too, while making and deleting tokens does not.
    const { items, ...page } = pageOf(registryOf(world, request.registry_id).tokens, request, {
      fields: ['id', 'name', 'role', 'status'],
      sortKeys: ['name', 'role', 'status', 'expires_at', 'created_at', 'last_used_at'],
      defaultSort: 'created_at desc',
      largestPage: SIM_PAGE_LIMIT_REGISTRIES,
    })
    return { token_list: { token: items, ...page } }
  },
  deleteToken({ registry_id, token_id }, world) {
    const { tokens } = unblockedRegistry(world, registry_id)
    const token = tokens.find(({ id }) => id === token_id) ?? refuse('TOKEN_NOT_FOUND', `Токен ${token_id} не найден`)
    removeFrom(tokens, token)
    sendEvent(world, 'cloud.registry.token.removed', { id: registry_id })
    return done
  },
})

const configuratorRoutes = implement(ConfiguratorServiceHttpClient, {
  // The numbers go out as text, the way this service gives them.
  getLimits: () => ({
    account_limit: {
      max_registry_count: String(SIM_REGISTRY_LIMIT),
      max_token_count_per_registry: String(SIM_TOKEN_LIMIT),
      max_token_lifetime_days: String(SIM_TOKEN_LIFETIME_DAYS),
      never_expires_allowed: true,
      available_access_mode: SIM_ACCESS_MODES,
      available_role: SIM_TOKEN_ROLES,
    },
  }),
  listRegions: () => ({ region_list: { region: regions } }),
  getPrice: ({ region }) => ({ price: priceIn(region) }),
})

const statisticRoutes = implement(StatisticServiceHttpClient, {
  getStatistic(request, world) {
    const registry = registryOf(world, request.registry_id)
    // A registry with such a description can be listed and opened, and only its statistics fail.
    refuseIfForced(registry.description)
    const period = !request.period || request.period === '_' ? 'HOUR' : request.period
    // The times decide the number of points, and the bytes in use now are the end that the curve
    // has to reach.
    const [times, bytes] = [timesOf(period), usedBytes(registry)]
    // The curve ends at what is in use now.
    const values = [...valuesOf(times.slice(0, -1), registry.id, 0.9 * bytes, bytes), bytes]
    // There is one value for each time: valuesOf gets all the times but the last, and the present
    // usage fills that place. The curve runs from about nine tenths of it; with 1000 bytes in use,
    // the range given starts at 900.
    const point = times.map((time, index) => ({
      timestamp: new Date(time).toISOString(),
      value: String(Math.round(values[index])),
    }))
    return { usage_history: { period, point } }
  },
})

/**
 * Each route passes through framed here. One exported without it would skip the housekeeping, and
 * its refusals would escape as errors instead of becoming replies.
 */
export default [registryRoutes, repositoryRoutes, tokenRoutes, configuratorRoutes, statisticRoutes].flat().map(framed)

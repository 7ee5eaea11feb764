/** What the registry service keeps, and the records that it makes of it. */
import type { Registry, Repository, Tag, Token } from '@/service-definitions/registry.v1'
import type { Region } from '@/service-definitions/vps.v1'
import type { World } from '../../server/world'
import { kopecks, now } from '../account'
import { findProject, projectIds } from '../projects'

const registryHostSuffix = 'registry.zorun.example'
const SIM_USAGE_FIRST_MEASURE_DELAY = 60_000
const cleanupLength = 30_000

interface StoredRepository {
  name: string
  tag: Tag[]
}
/**
 * The omitted fields are derived in registryRecord at each reading and so can't go stale here.
 */
export interface StoredRegistry extends Omit<Registry, 'used_bytes' | 'project_name' | 'price_day'> {
  repositories: StoredRepository[]
  tokens: Token[]
  /** What has been deleted takes its room until the cleanup ends. */
  cleanups: { bytes: number; until: number }[]
}
export interface RegistryState {
  counters: { token: number }
  registries: StoredRegistry[]
}

export const regions: Region[] = [
  { id: 'ru1', name: 'Санкт-Петербург', name_en: 'Saint Petersburg', country: 'RU', available: true, priority: 1 },
  { id: 'ru2', name: 'Москва', name_en: 'Moscow', country: 'RU', available: true, priority: 2 },
  { id: 'kz1', name: 'Алматы', name_en: 'Almaty', country: 'KZ', available: false, priority: 3 },
]

/**
 * Other regions, and none at all, cost 4.5 a month. Dividing by 30 gives 0.15 a day, or 0.2 for
 * "ru2", before kopecks is applied.
 */
export function priceIn(region?: string) {
  const price_month_gb = region === 'ru2' ? 6 : 4.5
  return { price_day_gb: kopecks(price_month_gb / 30), price_month_gb }
}

/**
 * Hosts, image prefixes and logins carry only these eight characters, so two registries whose ids
 * begin alike would clash.
 */
const shortId = (id: string) => id.slice(0, 8)
export const loginOf = (registryId: string, tokenName: string) => `${shortId(registryId)}+${tokenName}`

/**
 * Facts come last and replace defaults, but a host among them would not change image_prefix, which
 * is built from the id.
 */
export function newRegistry(id: string, name: string, facts: Partial<StoredRegistry>): StoredRegistry {
  const host = `${shortId(id)}.${registryHostSuffix}`
  return {
    id,
    name,
    description: '',
    region: 'ru1',
    access_mode: 'PRIVATE',
    host,
    image_prefix: `${host}/${shortId(id)}`,
    project_id: projectIds.default,
    ui_pinned: false,
    status: 'ACTIVE',
    used_bytes_updated_at: '',
    created_at: now(),
    repositories: [],
    tokens: [],
    cleanups: [],
    ...facts,
  }
}

const sum = (numbers: (string | number | undefined)[]) =>
  numbers.reduce<number>((total, number) => total + Number(number ?? 0), 0)
/**
 * Compares the moments as text, which is right as long as they share one ISO format and time zone.
 * Empty ones are dropped, and none at all gives "".
 */
const newest = (moments: (string | undefined)[]) => moments.filter(Boolean).sort().at(-1) ?? ''

/** Tags of one digest share their content. */
const sizeOf = ({ tag }: StoredRepository) =>
  sum([...new Map(tag.map(({ digest, size_bytes }) => [digest, size_bytes])).values()])

export const usedBytes = ({ repositories, cleanups }: Pick<StoredRegistry, 'repositories' | 'cleanups'>) =>
  sum([...repositories.map(sizeOf), ...cleanups.map(({ bytes }) => bytes)])

/**
 * remove must change this registry in place, since the size is measured before and after it. If
 * 300 bytes fall to 200, a cleanup of 100 keeps usedBytes at 300 until it ends. Deleting one of
 * two tags with the same digest frees nothing, as the other still needs the content.
 */
export function deleteContent(registry: StoredRegistry, remove: () => void) {
  const before = usedBytes(registry)
  remove()
  registry.cleanups.push({ bytes: before - usedBytes(registry), until: Date.now() + cleanupLength })
}

export function registryRecord(
  world: World,
  { repositories, tokens: _, cleanups, ...stored }: StoredRegistry,
): Registry {
  // Content awaiting cleanup is counted in the size and therefore in the price. Repositories and
  // tokens are taken out of the stored part so that they don't reach the reply.
  const bytes = usedBytes({ repositories, cleanups })
  return {
    ...stored,
    used_bytes: String(bytes),
    project_name: findProject(world, stored.project_id)?.name ?? '',
    price_day: kopecks((bytes / 1024 ** 3) * priceIn(stored.region).price_day_gb),
  }
}

/**
 * Size counts a shared digest once, while tag_count and download_count take in every tag.
 */
export const repositoryRecord = (repository: StoredRepository): Repository => ({
  name: repository.name,
  tag_count: String(repository.tag.length),
  size_bytes: String(sizeOf(repository)),
  download_count: String(sum(repository.tag.map((tag) => tag.download_count))),
  last_pushed_at: newest(repository.tag.map((tag) => tag.pushed_at)),
  last_pulled_at: newest(repository.tag.map((tag) => tag.last_pulled_at)),
})

/** Lets time pass: cleanups end, first measurements appear, tokens expire. */
export function runHousekeeping({ registries }: RegistryState) {
  for (const registry of registries) {
    registry.cleanups = registry.cleanups.filter(({ until }) => until > Date.now())
    // A registry without created_at counts as created in 1970 and is measured at once. The time is
    // filled in only where it is still empty.
    if (Date.now() - new Date(registry.created_at ?? 0).getTime() > SIM_USAGE_FIRST_MEASURE_DELAY)
      registry.used_bytes_updated_at ||= now()
    for (const token of registry.tokens)
      if (token.expires_at && Date.parse(token.expires_at) < Date.now()) token.status = 'EXPIRED'
  }
}

/** The registries that an account starts with. */
import { createHash } from 'node:crypto'
import type { Tag, Token } from '@/service-definitions/registry.v1'
import { daysAgo } from '../../server/dates'
import { projectIds } from '../projects'
import { loginOf, newRegistry, type RegistryState, type StoredRegistry } from './records'

const megabyte = 1024 ** 2
const minutesAgo = (minutes: number) => daysAgo(minutes / 1440)
/**
 * The digest depends on the key alone, so tags made with one key count as the same content in
 * usedBytes.
 */
const digestOf = (key: string) => `sha256:${createHash('sha256').update(key).digest('hex')}`

/**
 * The ids are fixed, and their first eight characters differ because hosts and logins are made
 * from those.
 */
const sampleIds = {
  shop: '3f9a1c52-7b1e-4d0a-9c35-1a2b3c4d5e01',
  empty: '8c20d7e4-52aa-4f6b-8d17-1a2b3c4d5e02',
  unpaid: 'b71e44a9-0c3d-4a58-b6f2-1a2b3c4d5e03',
  banned: 'd05c9b13-e6f8-4c21-a4d9-1a2b3c4d5e04',
  broken: 'e94f2a67-31b5-47ce-92e0-1a2b3c4d5e05',
  crowded: 'f16b83d0-9a47-4e3c-85b1-1a2b3c4d5e06',
}

type Overrides = Partial<Tag> & { platform?: string[] }

/**
 * baseSize is the bytes of the first platform, and each further one is 8% of it smaller. With
 * three platforms, 142 MB gives 1 + 0.92 + 0.84 = 2.76 times as much, about 392 MB. An empty
 * platform list makes an empty manifest, whose sum of 0 falls back to baseSize. Facts are spread
 * last and replace any of these values.
 */
function makeSampleTag(name: string, key: string, baseSize: number, overrides: Overrides = {}): Tag {
  const { platform: platforms = ['linux/amd64'], ...facts } = overrides
  const manifest = platforms.map((platform, index) => ({
    platform,
    digest: digestOf(`${key}@${platform}`),
    size_bytes: String(Math.round(baseSize * (1 - 0.08 * index))),
  }))
  return {
    name,
    digest: digestOf(key),
    artifact_type: 'CONTAINER_IMAGE',
    manifest,
    size_bytes: String(manifest.reduce((sum, { size_bytes }) => sum + Number(size_bytes), 0) || baseSize),
    pushed_at: daysAgo(3),
    pushed_by_token_name: 'ci-push',
    download_count: '0',
    last_pulled_at: '',
    ...facts,
  }
}

const pulled = (count: number, minutes: number) => ({
  download_count: String(count),
  last_pulled_at: minutesAgo(minutes),
})
/**
 * The repository name is the key of the content, so the tag's own name has no influence on the
 * digest.
 */
const single = (name: string, tag: string, megabytes: number, overrides?: Overrides) => ({
  name,
  tag: [makeSampleTag(tag, name, megabytes * megabyte, overrides)],
})

function shopRepositories() {
  const usual = ['linux/amd64', 'linux/arm64', 'linux/arm/v7']
  // Downloads grow with age: a chart pushed 21 days ago has 252, the last of them ten hours ago.
  // The empty platform list leaves its size at the 18,400 given.
  const chart = (name: string, version: string, days: number) =>
    makeSampleTag(version, name + version, 18_400, {
      artifact_type: 'HELM_CHART',
      platform: [],
      pushed_at: daysAgo(days),
      ...pulled(12 * days, 600),
    })
  // "latest" and "1.5.0" of the backend share the key "backend-1.5": two tags, but their content
  // is counted once.
  return [
    {
      name: 'backend',
      tag: [
        makeSampleTag('latest', 'backend-1.5', 142 * megabyte, { platform: usual, ...pulled(1_250_000, 5) }),
        makeSampleTag('1.5.0', 'backend-1.5', 142 * megabyte, { platform: usual, ...pulled(1287, 90) }),
        makeSampleTag('1.4.2', 'backend-1.4', 138 * megabyte, { platform: usual.slice(0, 2), pushed_at: daysAgo(21) }),
        makeSampleTag('1.3.0', 'backend-1.3', 131 * megabyte, {
          platform: ['linux/amd64', 'linux/arm64', 'linux/ppc64le', 'linux/s390x'],
          pushed_at: daysAgo(60),
          ...pulled(412, 40_000),
        }),
      ],
    },
    {
      name: 'team/frontend',
      tag: [
        makeSampleTag('1.9.3', 'frontend-1', 48 * megabyte, pulled(356, 240)),
        makeSampleTag('2.0.0-rc.1', 'frontend-2', 51 * megabyte, { pushed_at: daysAgo(1), pushed_by_token_name: '' }),
      ],
    },
    {
      name: 'charts/backend',
      tag: [chart('backend', '1.4.2', 21), chart('backend', '1.5.0', 4), chart('backend', '1.5.0_build.7', 2)],
    },
    { name: 'charts/frontend', tag: [chart('frontend', '1.9.3', 9)] },
    single('sbom', '1.5.0', 2, { artifact_type: 'OTHER', platform: [], pushed_at: daysAgo(5) }),
  ]
}

/** Enough of everything for a second page. */
function furtherRegistries(count: number) {
  const eleven = Array.from({ length: 11 }, (_, index) => index + 1)
  const builds = eleven.map((number) => makeSampleTag(`build-${number}`, `nightly-${number}`, 64 * megabyte))
  // Leaves out the first number, so workers 2 to 11 and "nightly" make eleven repositories, and
  // "nightly" itself has eleven tags.
  const services = eleven.slice(1).map((number) => single(`services/worker-${number}`, 'latest', 30 + number))
  const repositories = [{ name: 'nightly', tag: builds }, ...services]
  // "builds" is one of the count, hence one stage fewer below. The stages are numbered from 01,
  // each created a day after the one before.
  return [
    newRegistry(sampleIds.crowded, 'builds', { repositories, created_at: daysAgo(45) }),
    ...Array.from({ length: count - 1 }, (_, index) =>
      newRegistry(crypto.randomUUID(), `stage-${String(index + 1).padStart(2, '0')}`, {
        created_at: daysAgo(30 - index),
      }),
    ),
  ]
}

/** `count`: how many registries there are in all, where the five samples are too few. */
export function createSampleState(count = 0): RegistryState {
  // Shared by all samples, so token ids run on from one registry to the next. The six tokens below
  // leave it at 6, the number in the last id.
  const counters = { token: 0 }
  type SampleToken = Partial<Token> & { name: string }
  // The id is evaluated first and raises the counter that the dates below then use: the first
  // token was created 90 days ago and used 1 day ago, the second 80 and 2. What a token states
  // itself wins over these.
  const sample = (id: string, name: string, facts: Partial<StoredRegistry>, tokens: SampleToken[] = []) =>
    newRegistry(id, name, {
      created_at: daysAgo(120),
      used_bytes_updated_at: minutesAgo(60),
      ...facts,
      tokens: tokens.map((token) => ({
        id: `tok-${++counters.token}`,
        login: loginOf(id, token.name),
        status: 'ACTIVE',
        expires_at: '',
        created_at: daysAgo(100 - 10 * counters.token),
        last_used_at: daysAgo(counters.token),
        ...token,
      })),
    })

  // A negative number of days lies ahead, so daysAgo(-30) is an expiry still to come. "laptop"
  // starts as ACTIVE with a past expiry and turns EXPIRED at the next runHousekeeping. "sandbox"
  // skips the sample helper: it is created now and unmeasured, so its first measurement appears
  // only after the delay of a minute.
  const registries = [
    sample(
      sampleIds.shop,
      'shop-apps',
      {
        description: 'Образы и чарты магазина',
        access_mode: 'PUBLIC',
        project_id: projectIds.shop,
        used_bytes_updated_at: minutesAgo(10),
        repositories: shopRepositories(),
      },
      [
        { name: 'ci-push', role: 'WRITE' },
        { name: 'cluster-pull', role: 'READ', expires_at: daysAgo(-30) },
        { name: 'laptop', role: 'READ_WRITE', expires_at: daysAgo(2) },
        { name: 'audit', role: 'READ', expires_at: daysAgo(-90), last_used_at: '' },
      ],
    ),
    newRegistry(sampleIds.empty, 'sandbox', {}),
    sample(
      sampleIds.unpaid,
      'legacy',
      {
        description: 'Прежняя версия сайта',
        region: 'ru2',
        status: 'BLOCKED',
        block_reason: 'INSUFFICIENT_FUNDS',
        deletion_scheduled_at: daysAgo(-7),
        repositories: [single('site', '0.9.1', 310, { pushed_at: daysAgo(40) })],
      },
      [{ name: 'deploy', role: 'READ_WRITE' }],
    ),
    sample(
      sampleIds.banned,
      'mirror',
      {
        access_mode: 'PUBLIC',
        status: 'BLOCKED',
        block_reason: 'ADMINISTRATIVE',
        repositories: [single('tools', 'latest', 95, pulled(8_400_000, 1))],
      },
      [{ name: 'sync', role: 'WRITE' }],
    ),
    sample(sampleIds.broken, 'ml-models', {
      description: 'Образы для обучения моделей',
      status: 'ERROR',
      used_bytes_updated_at: minutesAgo(120),
      repositories: [single('trainer', '3.1', 7_800)],
    }),
  ]
  // The test keeps the number passed on at 1 or more. A count of 25 adds twenty to the five
  // samples: "builds" and nineteen stages; a count of 5 or less adds none.
  if (count > registries.length) registries.push(...furtherRegistries(count - registries.length))
  return { counters, registries }
}

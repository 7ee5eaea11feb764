/** The sites that an account has the rank tracker follow, and the search results in which they stand. */
import type {
  PositionPoint,
  SearchEngine,
  SearchSnapshotEntry,
  TrackedDomain,
  TrackedKeyword,
} from '@/service-definitions/rankTracker.v1'
import { day, dayMs } from '../server/dates'
import { startJob } from '../server/jobs'
import { nextId, worldState, type World } from '../server/world'

interface Word {
  id: string
  text: string
  /** From today back; 0 is out of range, null a day without a check. */
  positions: (number | null)[]
  isChecking: boolean
}
export interface TrackedSite {
  id: string
  host: string
  engine: SearchEngine
  regionId: string | null
  isDaily: boolean
  createdAt: number
  words: Word[]
  /** How often its report has been asked for. */
  reportQuestions: number
}

export const maxPosition = 50
export const resultsPerPage = 25

/**
 * Takes `Russian/English`; the order of the two halves alone sets the language.
 */
const named = (both: string) => ({
  names: both.split('/').map((value, index) => ({ value, language: index ? 'LANGUAGE_EN' : 'LANGUAGE_RU' })),
})
/** Ids for Yandex and Google, name, regions with the capital first. */
const places = [
  ['7', '107', 'Армения/Armenia', ['Ереван/Yerevan']],
  ['12', '112', 'Беларусь/Belarus', ['Минск/Minsk', 'Гомель/Gomel']],
  ['21', '121', 'Казахстан/Kazakhstan', ['Астана/Astana', 'Алматы/Almaty']],
  ['30', '130', 'Монако/Monaco', []],
  [
    '43',
    '234',
    'Россия/Russia',
    ['Москва/Moscow', 'Санкт-Петербург/Saint Petersburg', 'Казань/Kazan', 'Новосибирск/Novosibirsk'],
  ],
  ['51', '251', 'Сербия/Serbia', ['Белград/Belgrade', 'Нови-Сад/Novi Sad']],
] as const
/**
 * Each place yields two entries, Yandex then Google, with their own ids. A region's id is the
 * country's id, a 0 and its rank, so Moscow is `4300` for Yandex and Saint Petersburg `23401` for
 * Google. Reordering a place's regions would change the ids that sites refer to.
 */
export const countries = places.flatMap(([yandexId, googleId, name, regions]) =>
  [yandexId, googleId].map((id, index) => ({
    engine: (index ? 'SEARCH_ENGINE_GOOGLE' : 'SEARCH_ENGINE_YANDEX') as SearchEngine,
    country: { country_id: id, ...named(name) },
    regions: regions.map((region, rank) => ({ region_id: `${id}0${rank}`, is_capital: !rank, ...named(region) })),
  })),
)

/**
 * The region's id alone leads to the country, as it differs by engine. With null or an unknown id
 * both come back undefined.
 */
export function locationOf({ regionId }: TrackedSite) {
  const isOwn = ({ region_id }: { region_id: string }) => region_id === regionId
  const place = countries.find(({ regions }) => regions.some(isOwn))
  return { country: place?.country, region: place?.regions.find(isOwn) }
}

export const newWord = (text: string, positions: Word['positions'] = []): Word => ({
  id: String(nextId()),
  text,
  positions,
  isChecking: false,
})

/**
 * The default region belongs to Yandex, so a site for Google has to bring its own `regionId` along
 * with the engine. The `words` array is kept as given, not copied.
 */
export const newSite = (host: string, words: Word[], own: Partial<TrackedSite> = {}): TrackedSite => ({
  id: String(nextId()),
  host,
  words,
  engine: 'SEARCH_ENGINE_YANDEX',
  regionId: '4300',
  isDaily: false,
  createdAt: Date.now() - 8 * dayMs,
  reportQuestions: 0,
  ...own,
})

/**
 * The words are marked at once and get their result when the job runs, in the very objects passed
 * in. The place depends only on the length of the text: 13 characters give 1 + 91 % 40 = 12. It
 * lies between 1 and 40 and replaces today's entry, or becomes the first one of a new word.
 */
export function check(world: World, words: Word[], ms: number) {
  for (const word of words) word.isChecking = true
  startJob(world, ms, () => {
    for (const word of words) {
      word.isChecking = false
      word.positions[0] = 1 + ((word.text.length * 7) % 40)
    }
  })
}

const week = (position: (daysAgo: number) => number | null) =>
  Array.from({ length: 7 }, (_, daysAgo) => position(daysAgo))

function demoSites(world: World) {
  const fresh = newSite('new-bakery.ru', [newWord('свежий хлеб'), newWord('торт на заказ')], { createdAt: Date.now() })
  // Every third model stands still, the others move by one or two places a day. Index 4 is at 5
  // today and was at 11 six days ago.
  const models = Array.from({ length: 100 }, (_, index) =>
    newWord(
      `велосипед модель ${index + 1}`,
      week((ago) => 1 + ((index + ago * (index % 3)) % 50)),
    ),
  )
  // These checks hold on to the same word objects that the sites below contain, so the results
  // show up there. Copies of the words would stay in checking for good.
  check(world, fresh.words, 20_000)
  check(world, models.slice(0, 1), 10_000)
  return [
    newSite(
      'coffee-roasters.ru',
      [
        newWord(
          'кофе в зернах',
          week((ago) => 3 + ago),
        ),
        newWord(
          'обжарка кофе',
          week((ago) => 28 - ago),
        ),
        newWord(
          'кофе с доставкой',
          week(() => 12),
        ),
        newWord(
          'арабика купить',
          week((ago) => 40 + ago),
        ),
      ],
      { isDaily: true },
    ),
    newSite(
      'bike-shop.ru',
      [
        ...models,
        newWord(
          'запчасти',
          week(() => null),
        ),
      ],
      { engine: 'SEARCH_ENGINE_GOOGLE', regionId: '23401' },
    ),
    fresh,
    newSite('old-blog.ru', [
      newWord(
        'заметки',
        week(() => null),
      ),
    ]),
    newSite('no-words.ru', []),
    newSite(
      'far-behind.ru',
      [
        newWord(
          'новости',
          week((ago) => (ago < 2 ? 0 : 48)),
        ),
      ],
      { regionId: '1200' },
    ),
  ]
}

const agencySites = () =>
  Array.from({ length: 101 }, (_, index) =>
    newSite(`client-${index + 1}.ru`, [
      newWord(
        'услуги',
        week((ago) => 1 + ((index + ago) % 30)),
      ),
    ]),
  )

export const rankings = worldState((world) => ({
  sites: world.kind === 'demo' ? demoSites(world) : world.kind === 'agency' ? agencySites() : [],
  freeChecks: world.kind === 'demo' ? 3 : 0,
  showsHint: undefined as boolean | undefined,
}))

/**
 * Null and 0 both go out as position 0; only `was_tracked` and `out_of_bounds` tell a day without
 * a check from a place out of range.
 */
const toPoint = (position: number | null, daysAgo: number, isOut = position === 0): PositionPoint => ({
  date: day(-daysAgo),
  position: position ?? 0,
  was_tracked: position !== null,
  out_of_bounds: isOut,
})

/**
 * The arrow function matters: passed to `map` directly, `toPoint` would receive the whole array as
 * `isOut`.
 */
export const toKeyword = ({ id, text, positions, isChecking }: Word): TrackedKeyword => ({
  keyword_id: id,
  keyword: text,
  positions: positions.map((position, daysAgo) => toPoint(position, daysAgo)),
  is_keyword_tracking_processing: isChecking,
})

export function toDomain(site: TrackedSite): TrackedDomain {
  // The longest history sets the number of days; a site without words gets none.
  const length = Math.max(0, ...site.words.map(({ positions }) => positions.length))
  const positions = Array.from({ length }, (_, daysAgo) => {
    // `??` drops null and days past the end of a shorter history, but keeps 0, which is a check
    // that found nothing.
    const checked = site.words.flatMap((word) => word.positions[daysAgo] ?? [])
    const found = checked.filter(Boolean)
    // Averages only the places that were found, unrounded. With 10, 0 and null on one day, two
    // words were checked and one found: the average is 10 and the day is marked out of bounds,
    // because one checked word was missing. If no word was checked, null makes the day untracked.
    const average = found.reduce((sum, position) => sum + position / found.length, 0)
    return toPoint(checked.length ? average : null, daysAgo, found.length < checked.length)
  })
  return {
    domain_id: site.id,
    host: site.host,
    search_engine: site.engine,
    created_at: new Date(site.createdAt).toISOString(),
    location: locationOf(site),
    metrics: { total_keywords: site.words.length, positions },
    daily_checks_state: { enabled: site.isDaily },
  }
}

/** The other sites of every search result, in this order. The customer's site stands among them. */
export const competitors = Array.from({ length: maxPosition - 1 }, (_, index) => ({
  competitor: { competitor_id: String(index + 1), host: `rival-${index + 1}.ru` },
  overlap_percent: 98 - index * 2,
}))

/**
 * `own` is the site's place from 1 to `maxPosition`, or 0 if it isn't found. With 3 the site goes
 * in at index 2 and `rival-3` moves to fourth, 50 rows in all; with 0 there are 49 rows and none
 * is marked as the customer's.
 */
export function searchResults(site: TrackedSite, word: Word, own: number): SearchSnapshotEntry[] {
  // `map` makes a new array, so the splice leaves the shared `competitors` as they are.
  const hosts = competitors.map(({ competitor }) => competitor.host)
  if (own) hosts.splice(own - 1, 0, site.host)
  return hosts.map((host, index) => ({
    host,
    position: index + 1,
    url: `https://${host}/catalog/`,
    title: `${word.text} &amp; всё для этого — &quot;${host}&quot;`,
    content: 'Цены &lt;b&gt;ниже&lt;/b&gt; рынка, доставка за день, гарантия год.',
    is_user_domain: index + 1 === own,
  }))
}

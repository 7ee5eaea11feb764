/** The account's Sphinx: its indexes are those that its configuration file names. */
import type { SphinxIndex } from '@/service-definitions/microserviceProtected.v1'
import { moscowTime } from '../server/dates'
import { startJob } from '../server/jobs'
import { worldState, type World } from '../server/world'

/**
 * The \n escapes make real line breaks, so the banner spans several lines and ends with one.
 */
export const indexerBanner = `Sphinx 2.2.11\nCopyright (c) its authors\n\nusing config file '/etc/sphinx/sphinx.conf'...\n`

/**
 * Writes one index block in the form that sectionPattern reads back; the second argument replaces
 * the source line, as "live" does.
 */
const section = (name: string, line = 'source = shop') =>
  `index ${name}\n{\n  ${line}\n  path = /var/lib/sphinx/${name}\n}\n`
/**
 * Matches an index block from its heading to the first closing brace, with the name as its group.
 * The source block doesn't match, and a brace inside a body would end the match early.
 */
const sectionPattern = /^index\s+(\w+)[^{]*\{[^}]*\}\n?/gm

const outcomes = {
  INDEXED: 'collected 1840 docs, 2.1 MB\ntotal 0.412 sec',
  FAILED: "ERROR: sql_query: Table 'shop.reviews' doesn't exist",
  OOM: 'FATAL: out of memory',
}
/**
 * Holds only what a run changes, so spreading it over an older state keeps the schedule. Files
 * exist only after success.
 */
const ended = (name: string, status: keyof typeof outcomes): SphinxIndex => ({
  status,
  last_update: moscowTime(),
  indexing_output: `indexing index '${name}'...\n${outcomes[status]}\n`,
  file_size: status === 'INDEXED' ? { [`${name}.spa`]: 0.1, [`${name}.spd`]: '1.5', [`${name}.spi`]: 0.2 } : {},
})
const nightly = { enabled: false, minute: '30', hour: '3', day_of_month: '*', month: '*', day_of_week: '*' }

/**
 * A function, so that each caller gets a map and a list of its own.
 */
export const emptySphinx = () => ({
  configuration: '',
  /** By the index's name. */
  states: new Map<string, SphinxIndex>(),
  searchd: { running: false, auto_start: false },
  isOpen: false,
  allowed: [] as string[],
})

/** "reviews" always fails. */
export function startIndexing(world: World, name: string, states = sphinx(world).states) {
  states.set(name, { ...states.get(name), status: 'INDEXING' })
  // The state is read again when the job ends, so a schedule changed meanwhile survives.
  startJob(world, 8_000, () =>
    states.set(name, { ...states.get(name), ...ended(name, name === 'reviews' ? 'FAILED' : 'INDEXED') }),
  )
}

export const sphinx = worldState((world): ReturnType<typeof emptySphinx> => {
  if (world.kind !== 'demo') return emptySphinx()
  const source = `source shop\n{\n  type = mysql\n  sql_user = ${world.login}_shop\n  sql_pass = sh0p-Secret\n  sql_query = SELECT id, title FROM products\n}\n`
  const sections = ['products', 'articles', 'reviews', 'archive', 'news'].map((name) => section(name))
  const states = new Map<string, SphinxIndex>([
    ['products', { ...ended('products', 'INDEXED'), schedule: { ...nightly, enabled: true } }],
    ['reviews', ended('reviews', 'FAILED')],
    ['archive', ended('archive', 'OOM')],
  ])
  // The map is handed over because this state is still being made, and the default argument would
  // ask for it.
  startIndexing(world, 'news', states)
  const configuration = [source, ...sections, section('live', 'type = rt')].join('\n')
  return { ...emptySphinx(), configuration, states, searchd: { running: true, auto_start: true } }
})

/**
 * Starts from the configuration, so a state without a section isn't listed. The stored state comes
 * last and wins: "products" is INDEXED, while "articles" has none and stays UNKNOWN.
 */
export const indexesOf = (world: World) =>
  [...sphinx(world).configuration.matchAll(sectionPattern)].map(([config_data, name = '']): SphinxIndex => ({
    name,
    config_data,
    status: 'UNKNOWN',
    schedule: nightly,
    has_source: /^\s*source\s*=/m.test(config_data),
    distributed: /type\s*=\s*distributed/.test(config_data),
    ...sphinx(world).states.get(name),
  }))

export function removeIndexes(world: World, names: string[]) {
  const own = sphinx(world)
  own.configuration = own.configuration.replace(sectionPattern, (text, name: string) =>
    names.includes(name) ? '' : text,
  )
  // An index added later under the same name would otherwise inherit the old state.
  for (const name of names) own.states.delete(name)
}

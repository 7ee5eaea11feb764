/*
 * Plays a Sphinx search server whose state lives in one object per world. Creating it and changing
 * its rate go through the common addon handlers; the handlers here read and change its
 * configuration, indexes, daemon, ports and allowed addresses. Calls that name indexes to run or
 * schedule are checked against indexesOf first. Queries are not executed: the text of the query
 * picks one of a few ready answers.
 */
import { SphinxServiceHttpClient } from '@/service-definitions/microserviceProtected.v1'
import { addonHandlers } from '../account/addonHandlers'
import { emptySphinx, indexerBanner, indexesOf, removeIndexes, sphinx, startIndexing } from '../account/sphinx'
import { moscowTime } from '../server/dates'
import { implement } from '../server/implement'
import type { World } from '../server/world'

/**
 * create and updateRate are taken out because this service calls their rate memory_limit; the
 * other handlers are passed on unchanged. The reset copies fresh values into the existing state
 * object instead of replacing it.
 */
const { create, updateRate, ...instance } = addonHandlers('sphinx', (world) =>
  Object.assign(sphinx(world), emptySphinx()),
)

const done = { success: {} }
const notFound = { error: { code: 'INDEX_NOT_FOUND' } }
/**
 * An empty list of names counts as known, since every is true for it.
 */
const areKnown = (world: World, names: string[]) =>
  names.every((name) => indexesOf(world).some((index) => index.name === name))

/**
 * Compares only the number of braces: "index a {" splits into 2 and 1 parts and fails, while "}{"
 * passes. Undefined means no fault, which the callers rely on with ??.
 */
function faultOf(configuration: string) {
  if (configuration.split('{').length === configuration.split('}').length) return undefined
  const message = `${indexerBanner}ERROR: unbalanced braces in /etc/sphinx/sphinx.conf\nFATAL: failed to parse config file`
  return { error: { code: 'INVALID_CONFIGURATION' as const, message } }
}

const table = (rows: string[][]) =>
  `<table border="1">${rows.map((cells) => `<tr><td>${cells.join('</td><td>')}</td></tr>`).join('')}</table>`

/** A query with "WHERE" finds nothing, one with a limit of four digits too much. */
function answer(query: string, world: World) {
  if (/^\s*show tables/i.test(query))
    return table([['Index', 'Type'], ...indexesOf(world).map(({ name = '' }) => [name, 'local'])])
  // The error is returned as ordinary output, so executeQuery still reports it under success.
  if (!/^\s*select/i.test(query)) return `ERROR 1064 (42000): sphinxql: syntax error near '${query}'`
  if (/\bwhere\b/i.test(query)) return ''
  return table([
    ['id', 'title', 'price'],
    ['1', 'Чайник <b>электрический</b>', '2490'],
    ['2', `Кружка<img src="x" onerror="document.title='injected'">`, '350'],
  ])
}

export default implement(SphinxServiceHttpClient, {
  ...instance,
  create: ({ memory_limit }, world) => create({ rate: memory_limit }, world),
  updateMemoryLimit: ({ memory_limit }, world) => updateRate({ rate: memory_limit }, world),

  getConfiguration: (_, world) => ({ configuration: sphinx(world).configuration }),
  updateConfiguration({ configuration }, world) {
    const fault = faultOf(configuration)
    // A faulty configuration is not stored; the previous one stays in force.
    if (!fault) sphinx(world).configuration = configuration
    return fault ?? done
  },
  // A configuration without an index is still a success, only with a warning. The m flag looks at
  // each line, but "index " has to stand at its very start.
  checkConfiguration: ({ configuration }) =>
    faultOf(configuration) ?? {
      success: {
        result: /^index /m.test(configuration) ? '' : `${indexerBanner}WARNING: no indexes found in config file`,
      },
    },

  getIndexes: (_, world) => ({ index: indexesOf(world) }),
  getIndex: ({ name }, world) => ({ index: indexesOf(world).find((index) => index.name === name) }),
  startIndexing({ index_name }, world) {
    // All names are checked before the first index starts, so one unknown name means that none is
    // started.
    if (!areKnown(world, index_name)) return notFound
    for (const name of index_name) startIndexing(world, name)
    return {}
  },
  updateIndexSchedule({ item }, world) {
    if (
      !areKnown(
        world,
        item.map(({ index_name }) => index_name),
      )
    )
      return notFound
    const { states } = sphinx(world)
    // Merges the schedule into the index's state and keeps its other fields. An index with no
    // state yet gets one, as spreading undefined adds nothing.
    for (const { index_name, schedule } of item) states.set(index_name, { ...states.get(index_name), schedule })
    return {}
  },
  deleteIndexes({ index_name }, world) {
    // Wrapping and flattening accepts a single name as well as a list.
    removeIndexes(world, [index_name].flat())
    return {}
  },

  getSearchd: (_, world) => sphinx(world).searchd,
  updateSearchdStatus({ status }, world) {
    // Any status other than RUNNING stops the daemon.
    sphinx(world).searchd.running = status === 'RUNNING'
    return {}
  },
  updateSearchdAutoStart({ enabled }, world) {
    sphinx(world).searchd.auto_start = enabled
    return {}
  },
  getSearchdLog: () => ({
    log: ['listening on all interfaces, port=9312', 'listening on all interfaces, port=9306', 'accepting connections']
      .map((line) => `[${moscowTime()}] ${line}`)
      .join('\n'),
  }),
  // Four digits in a row after "limit" are enough, so "LIMIT 1000" is refused and "LIMIT 999" is
  // answered. This is tested before the query is looked at otherwise.
  executeQuery: ({ query }, world) =>
    /limit\s+\d{4}/i.test(query)
      ? { error: { code: 'OUTPUT_LIMIT_EXCEEDED' } }
      : { success: { output: answer(query, world) } },

  getPorts: (_, world) =>
    sphinx(world).isOpen ? { ports: { sphinx: { external_port: 49312 }, mysql: { external_port: 49306 } } } : {},
  updatePortStatus({ status }, world) {
    sphinx(world).isOpen = status === 'OPEN'
    return {}
  },
  getAllowedList: (_, world) => ({ allowed_ip: sphinx(world).allowed }),
  updateAllowed({ allowed_ip }, world) {
    // Replaces the whole list, so the request must carry the addresses to be kept.
    sphinx(world).allowed = allowed_ip
    return done
  },
})

// Everything that must hold before a change goes in.
import { passes } from './passes.mjs'

const allPass = async (...steps) => (await Promise.all(steps)).every(Boolean)
/** Prints as it goes, the others only when they fail. */
const open = { quiet: false }

const builds = async () => (await passes('build')) && passes('size')
const tests = async () =>
  (await allPass(passes('unit', open), passes('format:check'), builds())) && passes('browser', open)

const isSound =
  (await passes('ensure', open)) &&
  (await passes('icons', open)) &&
  // A minute or two on one core each, which the unit tests leave free and the pages' tests don't.
  (await allPass(tests(), passes('lint'), passes('types')))
process.exit(isSound ? 0 : 1)

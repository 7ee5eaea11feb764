// Everything that must hold before a change goes in.
import { passes } from './passes.mjs'

const allPass = async (...steps) => (await Promise.all(steps)).every(Boolean)
/** Prints as it goes, the others only when they fail. */
const open = { quiet: false }

const builds = async () => (await passes('build')) && passes('size')

const isSound =
  (await passes('ensure', open)) &&
  (await passes('browsers', open)) &&
  (await passes('icons', open)) &&
  (await allPass(passes('unit', open), passes('format:check'), passes('lint'), passes('types'), builds())) &&
  // By themselves: they take every processor, and on a busy machine a page's answers come too late.
  (await passes('browser', open))
process.exit(isSound ? 0 : 1)

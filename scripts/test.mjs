// Everything that must hold before a change goes in, stage by stage; the first stage that fails ends it.
import { passes } from './passes.mjs'

// The steps of a stage run side by side. One of them prints as it goes, the others only when they fail.
const stages = [
  ['ensure'],
  ['icons'],
  ['unit', 'format:check', 'build'],
  ['size'],
  ['browser', 'lint', 'types'], // a minute or two on one core each, for which the pages' tests need not wait
]
for (const stage of stages) {
  const results = await Promise.all(stage.map((step, at) => passes(step, { quiet: at > 0 })))
  if (!results.every(Boolean)) process.exit(1)
}

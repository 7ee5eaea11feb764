// Everything that must hold before a change goes in, stage by stage; the first stage that fails ends it.
import { passes } from './passes.mjs'

// What stands side by side runs so, "build size" one after the other. One step prints as it goes, the others only when they fail.
const stages = [
  ['ensure'],
  ['icons'],
  ['unit', 'format:check', 'build size'],
  ['browser', 'lint', 'types'], // a minute or two on one core each, for which the pages' tests need not wait
]
async function allPass(steps, quiet) {
  for (const step of steps.split(' ')) if (!(await passes(step, { quiet }))) return false
  return true
}
for (const stage of stages) {
  const results = await Promise.all(stage.map((steps, at) => allPass(steps, at > 0)))
  if (!results.every(Boolean)) process.exit(1)
}

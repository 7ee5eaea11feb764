// Everything that must hold before a change goes in, one after the other; the first failure ends it.
import { spawnSync } from 'node:child_process'

const steps = ['ensure', 'icons', 'format:check', 'lint', 'texts', 'types', 'unit', 'build', 'size', 'browser']
for (const step of steps) {
  const started = Date.now()
  console.log(`\n> ${step}`)
  const { status } = spawnSync(process.execPath, [process.env.npm_execpath, 'run', '-s', step], { stdio: 'inherit' })
  if (status) process.exit(status)
  console.log(`  ${((Date.now() - started) / 1000).toFixed(1)} s`)
}

import { spawn } from 'node:child_process'
import { once } from 'node:events'

/** In MB. Types, lint and tests make many short-lived objects: with room for them Node clears up less often. */
const youngHeap = 128
const NODE_OPTIONS = `${process.env.NODE_OPTIONS ?? ''} --max-semi-space-size=${youngHeap}`

/** Runs one of npm's scripts and tells whether it passed. `quiet` shows what it has printed only if it fails. */
export async function passes(script, { options = [], quiet = true } = {}) {
  const started = Date.now()
  const child = spawn(process.execPath, [process.env.npm_execpath, 'run', '-s', script, '--', ...options], {
    stdio: quiet ? 'pipe' : 'inherit',
    env: { ...process.env, NODE_OPTIONS },
  })
  const output = []
  for (const stream of [child.stdout, child.stderr]) stream?.on('data', (chunk) => output.push(chunk))
  const [status] = await once(child, 'close')
  const isPassed = status === 0
  console.log(`${isPassed ? 'ok    ' : 'FAILED'} ${script}, ${((Date.now() - started) / 1000).toFixed(1)} s`)
  if (!isPassed) console.log(Buffer.concat(output).toString())
  return isPassed
}

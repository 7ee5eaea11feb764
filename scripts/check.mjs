// The quick loop: `npm run check -- src/support`. Format, lint, texts and types of everything, of which only what has
// changed takes time, and the unit tests of the named folders. `--browser` adds a build and the browser tests that are
// named like the folders, `--browser=payments` those of another name.
import { spawn } from 'node:child_process'
import { once } from 'node:events'
import { existsSync } from 'node:fs'
import { basename } from 'node:path'

const args = process.argv.slice(2)
const browserFlag = args.find((arg) => /^--browser(=|$)/.test(arg))
const folders = args.filter((arg) => arg !== browserFlag).map((arg) => (existsSync(arg) ? arg : `src/${arg}`))
if (!folders.length || !folders.every(existsSync)) {
  console.error('npm run check -- <folder>… [--browser[=<name of a file in tests/>]]')
  process.exit(2)
}

/** Runs one of npm's scripts; what it has printed is shown only if it fails. */
async function passes(script, ...options) {
  const started = Date.now()
  const child = spawn(process.execPath, [process.env.npm_execpath, 'run', '-s', script, '--', ...options])
  const output = []
  for (const stream of [child.stdout, child.stderr]) stream.on('data', (chunk) => output.push(chunk))
  const [status] = await once(child, 'close')
  const isPassed = status === 0
  console.log(`${isPassed ? 'ok    ' : 'FAILED'} ${script}, ${((Date.now() - started) / 1000).toFixed(1)} s`)
  if (!isPassed) console.log(Buffer.concat(output).toString())
  return isPassed
}

async function passesInBrowser() {
  const names = browserFlag.split('=')[1]?.split(',') ?? folders.map((folder) => basename(folder))
  return (await passes('build')) && passes('browser', ...names.map((name) => `tests/${name}`))
}

const cache = 'node_modules/.cache'
const results = await Promise.all([
  passes('format:check'),
  passes('lint', '--cache', '--cache-strategy', 'content', '--cache-location', `${cache}/eslint`),
  passes('texts'),
  passes('types', '--incremental', '--tsBuildInfoFile', `${cache}/types.json`),
  passes('unit', '--passWithNoTests', ...folders),
])
if (browserFlag) results.push(await passesInBrowser())
process.exit(results.every(Boolean) ? 0 : 1)

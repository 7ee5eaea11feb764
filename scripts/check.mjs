// The quick loop: `npm run check -- src/support`. Format, lint, texts and types of everything, of which only what has
// changed takes time, and the unit tests of the named folders. `--browser` adds a build and the browser tests that are
// named like the folders, `--browser=payments` those of another name.
import { existsSync } from 'node:fs'
import { basename } from 'node:path'
import { passes } from './passes.mjs'

const args = process.argv.slice(2)
const browserFlag = args.find((arg) => /^--browser(=|$)/.test(arg))
const folders = args.filter((arg) => arg !== browserFlag).map((arg) => (existsSync(arg) ? arg : `src/${arg}`))
if (!folders.length || !folders.every(existsSync)) {
  console.error('npm run check -- <folder>… [--browser[=<name of a file in tests/>]]')
  process.exit(2)
}

async function passesInBrowser() {
  const names = browserFlag.split('=')[1]?.split(',') ?? folders.map((folder) => basename(folder))
  return (await passes('build')) && passes('browser', { options: names.map((name) => `tests/${name}`) })
}

const cache = 'node_modules/.cache'
const results = await Promise.all([
  passes('format:check'),
  passes('lint', { options: ['--cache', '--cache-strategy', 'content', '--cache-location', `${cache}/eslint`] }),
  passes('texts'),
  passes('types'),
  passes('unit', { options: ['--passWithNoTests', ...folders] }),
])
if (browserFlag) results.push(await passesInBrowser())
process.exit(results.every(Boolean) ? 0 : 1)

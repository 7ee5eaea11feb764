// Runs before the tests: installs Chromium where none starts and, with CI set on Linux, the engines of Safari and
// Firefox.
import { spawnSync } from 'node:child_process'
import { chromium } from '@playwright/test'
import { launchOptions } from './chromium.mjs'
import { findProgram } from './programs.mjs'

/** Debian's packages, by the program that each brings. */
const engines = { WebKitWebDriver: 'webkit2gtk-driver', Xvfb: 'xvfb', 'firefox-esr': 'firefox-esr' }

const isRoot = process.getuid?.() === 0
const env = { ...process.env, DEBIAN_FRONTEND: 'noninteractive' }
const succeeds = (program, ...args) => spawnSync(program, args, { env, stdio: 'ignore' }).status === 0

const addsPackages = (...packages) =>
  isRoot &&
  succeeds('apt-get', 'update') &&
  succeeds('apt-get', 'install', '-y', '--no-install-recommends', ...packages)

const starts = () =>
  chromium.launch(launchOptions).then(
    (browser) => browser.close().then(() => true),
    () => false,
  )

/** The test runner's own Chromium comes without any rights, but only root can add the libraries that it may lack. */
async function downloads() {
  const runs = (command) =>
    succeeds(process.execPath, 'node_modules/@playwright/test/cli.js', command, 'chromium-headless-shell')
  if (!runs('install')) return false
  if (isRoot) runs('install-deps')
  return starts()
}

function giveUp(sentence) {
  console.error(sentence)
  process.exit(1)
}

if (!(await starts())) {
  if (process.env.CHROMIUM) giveUp(`CHROMIUM names ${process.env.CHROMIUM}, which can't be started.`)
  console.log('Installing Chromium for the browser tests…')
  if (!addsPackages('chromium-headless-shell') && !(await downloads()))
    giveUp(
      'The browser tests need Chromium, which could not be installed: install it or the libraries that it lacks ' +
        '(sudo npx playwright install-deps chromium), or name another with CHROMIUM=<path>.',
    )
}

const missing = Object.keys(engines).filter(
  (program) => process.env.CI && process.platform === 'linux' && !findProgram(program),
)
if (missing.length) {
  const packages = missing.map((program) => engines[program])
  console.log(`Installing ${packages.join(', ')}…`)
  if (!addsPackages(...packages)) giveUp(`With CI set, the tests also need these packages: ${packages.join(', ')}.`)
}

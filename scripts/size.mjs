// What a browser loads for the sign-in page and for the first signed-in page, compressed as a web server would, and what
// each section adds to them. Fails above a budget. `--files` names the largest files.
import { readdirSync, readFileSync } from 'node:fs'
import { basename, dirname } from 'node:path'
import { gzipSync } from 'node:zlib'
import { chromium } from '@playwright/test'
import { preview } from 'vite'
import { launchOptions } from './chromium.mjs'
import { freePort } from './freePort.mjs'

const budgets = { 'sign-in page': 200, 'first signed-in page, on top': 310 }
/**
 * For the heaviest screen of each section, the cloud's with the frame around them. The kit's own pages in src/dev show
 * everything at once, and to no customer.
 */
const screenBudget = 165
const port = await freePort()

const server = await preview({ preview: { port, strictPort: true }, logLevel: 'error' })
const browser = await chromium.launch(launchOptions)
const page = await browser.newPage({ locale: 'ru-RU', baseURL: `http://localhost:${port}` })

const seen = new Set()
let loaded = []
const isAnswer = (url) => /^\/(v\d|website|socket\.io|__demo)\/|[?&]ajaxj/.test(url)
page.on('response', async (response) => {
  const { pathname, search } = new URL(response.url())
  if (seen.has(pathname) || isAnswer(pathname + search) || !response.ok()) return
  seen.add(pathname)
  const packed = /\.(woff2|png|jpe?g|webp|ogg)$/.test(pathname)
  loaded.push(
    response.body().then(
      (body) => ({ name: pathname, size: (packed ? body : gzipSync(body)).length }),
      () => ({ size: 0 }),
    ),
  )
})

async function measure(title) {
  await page.waitForLoadState('networkidle')
  const files = (await Promise.all(loaded)).sort((a, b) => b.size - a.size)
  loaded = []
  const total = files.reduce((sum, { size }) => sum + size, 0) / 1000
  console.log(`${title}: ${total.toFixed(0)} kB of ${budgets[title]} kB, ${files.length} files`)
  const tooLarge = total > budgets[title]
  for (const { name, size } of files.slice(0, tooLarge || process.argv.includes('--files') ? 30 : 0))
    console.log(`  ${(size / 1000).toFixed(1).padStart(6)}  ${name}`)
  return tooLarge
}

/** The scripts and styles of each section's screens, without those that the first signed-in page has brought. */
function weighSections() {
  const manifest = JSON.parse(readFileSync('dist/.vite/manifest.json', 'utf8'))
  function weigh(screens) {
    const chunks = new Set(screens)
    for (const chunk of chunks) manifest[chunk].imports?.forEach((next) => chunks.add(next))
    const files = new Set([...chunks].flatMap((chunk) => [manifest[chunk].file, ...(manifest[chunk].css ?? [])]))
    const own = [...files].filter((file) => !seen.has(`/${file}`))
    return own.reduce((sum, file) => sum + gzipSync(readFileSync(`dist/${file}`)).length, 0) / 1000
  }
  const folders = readdirSync('src', { recursive: true })
    .filter((file) => basename(file) === 'section.ts')
    .map((file) => `src/${dirname(file).replaceAll('\\', '/')}/`)
    .sort()

  console.log(`sections, on top: all screens, the heaviest one (of ${screenBudget} kB)`)
  let isOverBudget = false
  for (const folder of folders) {
    const isOwn = (file) => file.endsWith('.vue') && folders.findLast((other) => file.startsWith(other)) === folder
    const screens = Object.keys(manifest).filter(isOwn)
    const weights = [weigh(screens), Math.max(0, ...screens.map((screen) => weigh([screen])))]
    console.log(`${weights.map((weight) => `${weight.toFixed(0).padStart(6)} kB`).join('')}  ${folder}`)
    if (weights[1] <= screenBudget || folder === 'src/dev/') continue
    isOverBudget = true
    for (const screen of screens) if (weigh([screen]) > screenBudget) console.log(`  too heavy: ${screen}`)
  }
  return isOverBudget
}

let failed = false
try {
  await page.goto('/login')
  await page.getByRole('button', { name: 'Войти', exact: true }).waitFor()
  failed = await measure('sign-in page')
  await page.getByLabel('Логин').fill('demo990')
  await page.getByLabel('Пароль', { exact: true }).fill(process.env.DEMO_PASSWORD ?? 'demo-panel')
  await page.getByRole('button', { name: 'Войти', exact: true }).click()
  await page.waitForURL('**/main')
  failed = (await measure('first signed-in page, on top')) || failed
  failed = weighSections() || failed
} finally {
  await browser.close()
  await server.close()
}
process.exit(failed ? 1 : 0)

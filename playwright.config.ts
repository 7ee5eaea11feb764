import { availableParallelism } from 'node:os'
import { defineConfig } from '@playwright/test'
import { launchOptions } from './scripts/chromium.mjs'
import { freePort } from './scripts/freePort.mjs'

// Every worker reads this file anew, and learns the port from the process that started it.
const port = Number((process.env.TEST_SERVER_PORT ??= String(await freePort())))

/**
 * A browser context costs a third of a page's opening, so tests keep theirs, emptied of cookies and storage. What would
 * remain is the business of these: permissions, history, other tabs, and what the browser keeps of a session.
 */
const ownContext = /(session|requests|navigation|live-events|account-switch|settings-notifications|phone)\.spec/

export default defineConfig({
  testDir: 'tests',
  // For a busy machine with two processors; no test waits that long on purpose.
  timeout: 180_000,
  expect: { timeout: 30_000, toPass: { timeout: 30_000 } },
  fullyParallel: true,
  forbidOnly: Boolean(process.env.CI),
  retries: 1, // the end of the run names what needed it as flaky: a finding
  maxFailures: 20, // a broken panel needn't be tried twice in every test
  workers: Number(process.env.WORKERS) || availableParallelism(), // a container may use fewer than the machine has
  reporter: 'list',
  use: {
    // Over plain http a browser keeps the secure session cookie only on localhost.
    baseURL: `http://localhost:${port}`,
    locale: 'ru-RU',
    timezoneId: 'Europe/Moscow',
    contextOptions: { reducedMotion: 'reduce' },
    actionTimeout: 60_000, // for what isn't there to be pressed
    screenshot: 'only-on-failure',
    launchOptions,
  },
  projects: [
    { name: 'fresh', testMatch: ownContext },
    {
      name: 'kept',
      testIgnore: ownContext,
      // For all: a test with permissions of its own gets a new context, which compiles the panel anew, as does the next test.
      use: { reuseContext: true, permissions: ['clipboard-read', 'clipboard-write'] },
    },
  ],
  webServer: {
    command: `npx vite preview --port ${port} --strictPort --bypass-lock`,
    port,
    timeout: 60_000,
  },
})

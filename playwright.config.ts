import { defineConfig } from '@playwright/test'
import { launchOptions } from './scripts/chromium.mjs'
import { freePort } from './scripts/freePort.mjs'

// Every worker reads this file anew, and learns the port from the process that started it.
const port = Number((process.env.TEST_SERVER_PORT ??= String(await freePort())))

export default defineConfig({
  testDir: 'tests',
  timeout: 60_000,
  expect: { timeout: 20_000 }, // for a busy machine; no test waits that long on purpose
  fullyParallel: true,
  forbidOnly: Boolean(process.env.CI),
  retries: 0, // a second try hides a race that a customer will meet
  workers: process.env.WORKERS ? Number(process.env.WORKERS) : '50%',
  reporter: 'list',
  use: {
    // Over plain http a browser keeps the secure session cookie only on localhost.
    baseURL: `http://localhost:${port}`,
    locale: 'ru-RU',
    timezoneId: 'Europe/Moscow',
    contextOptions: { reducedMotion: 'reduce' },
    screenshot: 'only-on-failure',
    launchOptions,
  },
  webServer: {
    command: `npx vite preview --port ${port} --strictPort --bypass-lock`,
    port,
    timeout: 60_000,
  },
})

import { defineConfig } from '@playwright/test'
import { launchOptions } from './scripts/chromium.mjs'

const port = Number(process.env.PORT ?? 4173)

export default defineConfig({
  testDir: 'tests',
  timeout: 60_000,
  expect: { timeout: 20_000 }, // toasts wait their turn, an error's lasts 10 seconds
  fullyParallel: true,
  forbidOnly: Boolean(process.env.CI),
  retries: process.env.CI ? 2 : 0,
  workers: process.env.WORKERS ? Number(process.env.WORKERS) : '50%',
  reporter: 'list',
  use: {
    // Over plain http a browser keeps the secure session cookie only on localhost.
    baseURL: `http://localhost:${port}`,
    locale: 'ru-RU',
    timezoneId: 'Europe/Moscow',
    trace: 'on-first-retry',
    launchOptions,
  },
  webServer: {
    command: `npx vite preview --port ${port} --strictPort`,
    port,
    timeout: 60_000,
    reuseExistingServer: !process.env.CI,
  },
})

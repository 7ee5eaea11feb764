import type { Locator } from '@playwright/test'
import { expect, openKitPage, signIn, test } from './provider'

const pictures = (charts: Locator) =>
  charts.evaluateAll((canvases) => canvases.map((canvas) => (canvas as HTMLCanvasElement).toDataURL()))

/** A chart is drawn when it is scrolled to. */
async function showAll(charts: Locator, section: Locator) {
  for (const chart of await charts.all()) await chart.scrollIntoViewIfNeeded()
  for (const name of ['Memory', 'Read', 'Received', 'Sum'])
    await expect(section.getByRole('button', { name })).toBeVisible()
}

test('charts of a group show the same moment in one tooltip', async ({ page, login }) => {
  await openKitPage(page, login)
  const section = page.getByRole('region', { name: 'Charts' })
  const charts = section.getByRole('img')
  await showAll(charts, section)
  const before = await pictures(charts)
  const changed = async () => (await pictures(charts)).map((picture, index) => picture !== before[index])

  await charts.nth(1).hover()
  const tooltip = page.locator('.b-chart-tooltip')
  for (const part of [/^.*мар/, /Network.*Received.*%/, /Load.*CPU.*%.*Memory.*%/, /Disk.*Read.*%/])
    await expect(tooltip).toHaveText(part)
  await expect(tooltip.locator('.b-tooltip-item-active')).toHaveText(/Disk/)
  expect(await changed()).toEqual([true, true, true, false])

  await section.getByRole('heading').hover()
  await expect(tooltip).toHaveCount(0)
  expect(await changed()).toEqual([false, false, false, false])

  // By keyboard, from the newest values to the ones before.
  const values = section.getByRole('slider').nth(1)
  await values.focus()
  const newest = await tooltip.textContent()
  expect(await changed()).toEqual([true, true, true, false])
  await page.keyboard.press('ArrowLeft')
  await expect(tooltip).not.toHaveText(newest!)
  await expect(values).toHaveAttribute('aria-valuetext', /мар.*Disk, Read .*%/)
  await values.blur()
  await expect(tooltip).toHaveCount(0)

  // A hidden line stays hidden when the data change, and leaves the tooltip.
  await section.getByRole('button', { name: 'Memory' }).click()
  await section.getByRole('button', { name: 'Empty' }).click()
  await section.getByRole('button', { name: 'Empty' }).click()
  await charts.first().hover()
  await expect(tooltip).toHaveText(/CPU/)
  await expect(tooltip).not.toHaveText(/Memory/)
})

test('on a phone the values stand at the bottom until they are closed', async ({ page, login }) => {
  await page.setViewportSize({ width: 360, height: 740 })
  await openKitPage(page, login)
  const section = page.getByRole('region', { name: 'Charts' })
  await showAll(section.getByRole('img'), section)
  await section.getByRole('img').first().hover()
  await section.getByRole('heading').hover()
  const panel = page.locator('.b-chart-tooltip')
  await expect(panel).toBeInViewport({ ratio: 1 })
  await panel.getByRole('button', { name: 'Закрыть' }).click()
  await expect(panel).toHaveCount(0)
})

test('paper shows also the charts that nobody has scrolled to', async ({ page, login }) => {
  await page.setViewportSize({ width: 1280, height: 500 })
  await signIn(page, login, '/cloud/servers/shop-api/stats')
  const areDrawn = (charts: Element[]) =>
    (charts as HTMLCanvasElement[]).map((chart) =>
      chart.getContext('2d')!.getImageData(0, 0, chart.width, chart.height).data.some(Boolean),
    )
  const charts = page.locator('main canvas')
  await expect.poll(async () => (await charts.evaluateAll(areDrawn))[0]).toBe(true)
  expect(await charts.evaluateAll(areDrawn)).toContain(false)
  await page.evaluate(() => void dispatchEvent(new Event('beforeprint')))
  expect(await charts.evaluateAll(areDrawn)).not.toContain(false)
})

test('a chart fills its place also where a phone shows a picture between making and drawing it', async ({
  page,
  login,
}) => {
  await page.addInitScript(() => {
    const post = MessagePort.prototype.postMessage as (message: unknown) => void
    MessagePort.prototype.postMessage = function (message: unknown) {
      requestAnimationFrame(() => requestAnimationFrame(() => post.call(this, message)))
    }
  })
  await signIn(page, login, '/cloud/databases/shop-orders')
  await page.getByRole('slider').first().waitFor() // comes with the drawn chart
  const chart = page.locator('main canvas').first()
  const emptyRoom = () => chart.evaluate((canvas) => canvas.parentElement!.clientWidth - canvas.clientWidth)
  await expect.poll(emptyRoom).toBeLessThan(2)
})

import { effectScope } from 'vue'
import { beforeEach, expect, test, vi } from 'vitest'
import { fakeBackend } from '@/session/fakeBackend'
import { useSiteAnalyzerStore } from '../analyzerStore'
import { generateReportPdf } from '../report/generateReportPdf'
import { useSiteReports } from './useSiteReports'

vi.mock('../report/generateReportPdf', () => ({ generateReportPdf: vi.fn() }))

const base = '/v2/site-analyzer/domain'

/** Everything that the provider tells of a check bears its number. */
let check = 1
let endsDuringPreparation = false
beforeEach(() =>
  fakeBackend({
    [`${base}/7`]: () => ({
      data: { domain: {}, summary: { status: 'COMPLETED', score: check, started_at: `2025-03-0${check}` } },
    }),
    [`${base}/aggregates`]() {
      const data = { status: 'COMPLETED', total_pages: check }
      if (endsDuringPreparation) check++
      endsDuringPreparation = false
      return { data }
    },
    [`${base}/aggregates/report/xlsx`]: () => ({ data: { status: 'COMPLETED', url: `/${check}.xlsx` } }),
  }),
)

test('a PDF holds one check, whenever a newer one ends', async () => {
  const { site } = useSiteAnalyzerStore()
  await site.load('7')
  const scope = effectScope()
  const { downloadPdf } = scope.run(() => useSiteReports(site, '7'))!
  const expectCheck = (score: number) =>
    expect(generateReportPdf).toHaveBeenLastCalledWith(
      expect.objectContaining({
        score,
        link: `/${score}.xlsx`,
        pageChecksData: { status: 'COMPLETED', total_pages: score },
      }),
    )
  await downloadPdf()
  expectCheck(1)
  check = 2
  await downloadPdf()
  expectCheck(2)
  endsDuringPreparation = true
  check = 3
  await downloadPdf()
  expectCheck(4)
  scope.stop()
})

/*
 * Checks the rules of the site analyzer that are easy to break unnoticed: wording of times,
 * encoding of searched paths, advice on factors, and the contents of the PDF. The functions are
 * called directly, and only the hint component is mounted, with a router in memory. The advice is
 * built once and shared by two tests. The PDF tests share one report and look at the document
 * definition as JSON, so no PDF is rendered.
 */
import { mount } from '@vue/test-utils'
import { expect, test } from 'vitest'
import { createMemoryHistory, createRouter } from 'vue-router'
import type { Check, FactorId } from '@/service-definitions/siteAnalyzer.v2'
import { duration, pageTimeLeft, siteTimeLeft } from './common/progress'
import HintContent from './hints/CloudservicesSiteAnalyzerCommonHintContent.vue'
import { html, reasonItems, toolButton, variablesOf } from './hints/hintItems'
import { useFactorHints } from './hints/useFactorHints'
import { reportDocument, reportFileName } from './report/pdf/document'
import type { Report } from './report/report'
import { pagesRequest } from './requests'

const start = '2025-03-05T10:00:00Z'
const after = (seconds: number) => Date.parse(start) + seconds * 1000

// The first case: 30 of 90 in 600 s is 20 s each, so the other 60 need 1200 s, or 20 minutes. For
// a page, 12 of 60 in 30 s leaves 48 at 2.5 s, or 2 minutes. The sites at 60 and 61 minutes stand
// on the two sides of the change to hours, and 61 is already told as 2 hours. With nothing
// completed, a site shows no text while a page still gets an estimate.
test.each([
  [siteTimeLeft, 30, 90, 600, '~20 минут осталось'],
  [siteTimeLeft, 0, 90, 600, ''],
  [siteTimeLeft, 30, 90, 0.5, ''],
  [siteTimeLeft, 45, 90, 60, 'Осталось менее 1 минуты'],
  [siteTimeLeft, 45, 90, 3600, '~60 минут осталось'],
  [siteTimeLeft, 45, 90, 3660, 'Осталось более 2 часов'],
  [pageTimeLeft, 12, 60, 30, '~2 минуты осталось'],
  [pageTimeLeft, 0, 60, 30, '~30 минут осталось'],
  [pageTimeLeft, 60, 60, 30, 'Подсчет...'],
])('time left, case %#', (timeLeft, completed, total, elapsed, text) => {
  expect(timeLeft({ completed, total }, start, after(elapsed))).toBe(text)
})

test('a duration is rounded up, and not told without its times', () => {
  expect(duration({ started_at: start, updated_at: '2025-03-05T10:00:30Z' })).toBe('Выполнено за 1 минуту')
  expect(duration({ started_at: start })).toBe('')
})

test('paths are searched as the back end keeps them', () => {
  const settings = { sort: { sortBy: 'PAGE_URL', sortOrder: 'asc' }, filters: { filterBy: 'all' } } as const
  const { filters } = pagesRequest({ ...settings, domainId: '1', page: 0, filterValue: '/чай/a%20b' })
  expect(filters).toEqual([{ by_page_substring: { substring: '/%D1%87%D0%B0%D0%B9/a%20b' } }])
})

const { hints } = useFactorHints('https://shop.ru/', 'shop.ru')

// The number has to be changed along with the set of factors. The pattern refuses a {word} left
// anywhere in the body and demands at least one "html" entry.
test('every factor has advice without placeholders', () => {
  expect(Object.keys(hints)).toHaveLength(62)
  for (const { body } of Object.values(hints)) expect(JSON.stringify(body)).toMatch(/^(?!.*\{\w+\}).*"html"/)
})

// A threshold of 0 is dropped from the variables, and the JSON is laid out with indents. The same
// check gives a general line and the JSON under one hint, and nothing under the other.
test('a reason that is not listed shows what the check has brought', () => {
  const check: Check = { reason: 'LINKS_TEXTS_SOURCE_UNAVAILABLE', variables: [{ threshold: 0, json: '{"a":1}' }] }
  expect(variablesOf(check)).toEqual({ json: '{\n  "a": 1\n}' })
  expect(reasonItems(check, hints.H1).map(({ content }) => content)).toEqual(['Проверка не пройдена.', '{json}'])
  expect(reasonItems(check, hints.MOBILE_FRIENDLY_FONTS)).toEqual([])
})

// If the sample were inserted as markup, the text would read "x" without its tags. Of the old
// query, `domain` is replaced and `sort` survives.
test('a sample is text in markup, and a button lays its query over the present one', async () => {
  const router = createRouter({
    history: createMemoryHistory(),
    routes: [{ path: '/:any?', component: { render: () => null } }],
  })
  await router.push('/?domain=old&sort=asc')
  const content = [html('<b>{sample}</b>'), toolButton('Go', '/tool', 'x')]
  const view = mount(HintContent, {
    props: { content, variables: { sample: '<i>x</i>' } },
    global: { plugins: [router], stubs: { VBtn: { template: '<button />' } } },
  })
  expect(view.get('.markdown').text()).toBe('<i>x</i>')
  await view.get('button').trigger('click')
  // The click starts a navigation that ends later, so the address is polled for.
  await expect.poll(() => router.currentRoute.value.fullPath).toBe('/tool?domain=x&sort=asc')
})

/**
 * Each group is a trap of its own. 'constructor' is a name that every plain object inherits, so a
 * careless lookup of advice would find something for it. An ABORTED check gives no section, and
 * the group 'none' has no checks at all.
 */
const report: Report = {
  reportType: 'domain',
  domain: 'host',
  address: 'host/blog/post',
  updatedAt: '2025-03-05T12:00:00',
  groups: [
    { checks: [{ factor_id: 'constructor' as FactorId, status: 'FAILED' }] },
    { checks: [{ factor_id: 'H1', status: 'ABORTED' }] },
    { checks: [{ factor_id: 'H1', status: 'PASSED' }] },
  ],
  pageChecksData: {
    factors: [{ group: 'seo', checks: [{ factor_id: 'TITLE', status: 'WARNING' }] }, { group: 'none' }],
  },
}
/**
 * Gathers the distinct string values of one field in the order in which they first appear.
 */
const valuesOf = (field: string, of: Report) => [
  ...new Set(
    [...JSON.stringify(reportDocument(of)).matchAll(new RegExp(`"${field}":"(.*?)"`, 'g'))].map(([, value]) => value),
  ),
]

// Only the third group is left, and it keeps its index 2 in the id. There is no score, so its card
// must be missing too. In the file name the slashes of the address become underscores.
test('the contents of a PDF name exactly the sections that it has', () => {
  expect(valuesOf('id', report)).toEqual(['summary', 'group_2', 'page_checks_seo'])
  expect(valuesOf('pageReference', report)).toEqual(valuesOf('id', report))
  expect(valuesOf('text', report)).not.toContain('Общая оценка')
  expect(reportFileName(report)).toBe('05.03.2025-host_blog_post.pdf')
})

test('a PDF links to the spreadsheet by its whole address, and to nothing but a web address', () => {
  expect(valuesOf('link', report)).toEqual([])
  expect(valuesOf('link', { ...report, link: '/files/a.xlsx' })).toEqual([`${location.origin}/files/a.xlsx`])
  expect(valuesOf('link', { ...report, link: 'https://files.example/a.xlsx' })).toEqual([
    'https://files.example/a.xlsx',
  ])
  expect(() => reportDocument({ ...report, link: 'javascript:alert(1)' })).toThrow()
})

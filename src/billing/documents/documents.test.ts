import { expect, test } from 'vitest'
import type { PaperDocument } from '@/service-definitions/documentProtected.v1'
import {
  compareOrderTitles,
  comparePaperDocuments,
  getDocumentDownloadPath,
  getDocumentOrderStatusName,
  getDocumentPeriod,
  getDocumentTypeName,
  getOrderStatusName,
  hasRelatedPapers,
  matchesDocumentTypeFilter,
  periodInEffect,
} from './documents'

test('names of types and periods', () => {
  expect((['DOCUMENT_ACT', 'UCD_STATUS_2', 'RECONCILIATION', undefined] as const).map(getDocumentTypeName)).toEqual([
    'Акт выполненных работ',
    'УКД',
    'RECONCILIATION',
    '',
  ])
  expect(getDocumentPeriod(5, 2024)).toBe('Май 2024 г.')
})

test.each([
  ['CANCELED', 'Отменен', ''],
  ['ERROR', 'В обработке', ''],
  ['GROUP', 'Ожидает трек', 'Ожидает трек'],
  ['NO_STATUS', 'no_status', ''],
] as const)('%s reads "%s" for an order and "%s" for a paper', (status, order, paper) => {
  expect([getOrderStatusName(status), getDocumentOrderStatusName(status)]).toEqual([order, paper])
})

test('a type filter lets kin through, and no corrections', () => {
  const types = ['ACT', 'DOCUMENT_ACT', 'DOCUMENT_ACT_CORRECTION', 'PREPAY', 'UTD_STATUS_2'] as const
  expect(types.filter((type) => matchesDocumentTypeFilter(type, ['ACT', 'UTD_STATUS_1']))).toEqual([
    'ACT',
    'DOCUMENT_ACT',
    'UTD_STATUS_2',
  ])
  expect(types.filter((type) => matchesDocumentTypeFilter(type, []))).toEqual(types)
})

test('papers stand newest first, titles of orders as texts', () => {
  const papers: PaperDocument[] = [
    { id: 70, type: 'ACT', year: 2024, month: 3 },
    { id: '5', type: 'PREPAY', year: 2024, month: 5 },
    { id: '10', type: 'PREPAY', year: 2024, month: 5 },
  ]
  expect(papers.sort(comparePaperDocuments).map(({ id }) => id)).toEqual(['10', '5', 70])
  expect([{ id: 11 }, { id: 9 }, { id: 10 }].sort(compareOrderTitles).map(({ id }) => id)).toEqual([10, 11, 9])
})

test('only papers before 2024 belong to a bill', () => {
  const papers = [{ year: 2023, prepay_id: '15' }, { prepay_id: 15 }, { year: 2024, prepay_id: 15 }, { year: 2023 }]
  expect(papers.map(hasRelatedPapers)).toEqual([true, true, false, false])
})

test('files lie under their kind', () => {
  const files = { file_path: 'a.pdf', file_path_stamp: 'b.pdf' }
  expect(getDocumentDownloadPath({ type: 'PREPAY', ...files }, true)).toBe('/document/download/bill/b.pdf')
  expect(getDocumentDownloadPath({ type: 'DOCUMENT_ACT', ...files }, false)).toBe(
    '/document/download/document_act/a.pdf',
  )
})

test('a subscription without a period is a yearly one', () => {
  expect(periodInEffect({ postal: { subscribed: true, subscribe_type: 'PAPER_SUBSCRIBE_TYPE_UNSPECIFIED' } })).toBe(
    'YEAR',
  )
  expect(periodInEffect({ postal: { subscribe_type: 'MONTH' } })).toBe('')
})

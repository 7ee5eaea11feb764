/** How documents and their orders are named, sorted, filtered and found. */
import { formatDate } from '@/core/text/dates'
import { t } from '@/core/text/i18n'
import type {
  DocumentType,
  EdoDocument,
  EdoDocumentStatus,
  PaperDocument,
  PaperOrder,
  PaperOrderStatus,
  PaperSettings,
} from '@/service-definitions/documentProtected.v1'
import { capitalize } from '@/uikit/utilities'

export const PAGE_SIZE = 25
const DEFAULT_DOCUMENT_YEAR = 2013
/** Papers of earlier years belong to a bill. */
const BILL_LINK_YEAR_LIMIT = 2024

// Documents of both kinds

/** The types that the lists can be filtered by, each standing for its kin. */
export type TypeFilter = 'PREPAY' | 'ACT' | 'INVOICE' | 'UTD_STATUS_1'

const kin: Partial<Record<DocumentType, DocumentType>> = {
  DOCUMENT_ACT: 'ACT',
  DOCUMENT_INVOICE: 'INVOICE',
  UTD_STATUS_2: 'UTD_STATUS_1',
  UCD_STATUS_2: 'UCD_STATUS_1',
}
const byType = (type: DocumentType | undefined, texts: Partial<Record<DocumentType, string>>) =>
  type && texts[kin[type] ?? type]

export const getDocumentTypeName = (type?: DocumentType) =>
  byType(type, {
    ACT: t('Акт выполненных работ'),
    PREPAY: t('Счет'),
    INVOICE: t('Счет-фактура'),
    DOCUMENT_ACT_CORRECTION: t('Корректировочный акт выполненных работ'),
    DOCUMENT_INVOICE_CORRECTION: t('Корректировочный счет-фактура'),
    UCD_STATUS_1: t('УКД'),
    UTD_STATUS_1: t('УПД'),
  }) ??
  type ??
  ''

/** "with act", "with bill": the end of a sentence that begins with "linked". */
export const getRelationName = (type?: DocumentType) =>
  byType(type, {
    ACT: t('с актом'),
    INVOICE: t('со счет-фактурой'),
    PREPAY: t('со счетом'),
    UCD_STATUS_1: t('с УКД'),
    UTD_STATUS_1: t('с УПД'),
  }) ?? ''

/** Without a filter everything passes. */
export const matchesDocumentTypeFilter = (type: DocumentType | undefined, filters: readonly TypeFilter[]) =>
  !filters.length || filters.some((filter) => type && filter === (kin[type] ?? type))

export const getDocumentTitle = (type?: DocumentType, number = '') =>
  t('{0} №\u00A0{1}', [getDocumentTypeName(type), number])

export function getDocumentPeriod(month?: number, year?: number) {
  const name = formatDate(new Date(Number(year), Number(month) - 1), 'LLLL')
  return year === undefined ? '' : t('{0} {1} г.', [capitalize(name), year])
}

export const documentSorts = {
  dateForSort: ({ year, month = 0 }: PaperDocument | EdoDocument) =>
    (year ?? DEFAULT_DOCUMENT_YEAR) * 12 + Number(month),
  amount: ({ amount }: PaperDocument | EdoDocument) => Number(amount) || 0,
}

/** Entries of a sort menu. */
export const sortEntry = (value: string, title: string) => ({ value, asc: title, desc: title })
export const statusSortEntry = () => ({
  value: 'status',
  asc: t('Статус {0}', ['(A-z)']),
  desc: t('Статус {0}', ['(Z-a)']),
})
export const documentSortEntries = () => [sortEntry('dateForSort', t('Дата')), sortEntry('amount', t('Сумма'))]

// Papers

export const getDocumentYear = ({ year }: PaperDocument) => year ?? DEFAULT_DOCUMENT_YEAR
export const isBill = ({ type }: PaperDocument) => type === 'PREPAY'
export const hasRelatedPapers = (paper: PaperDocument) =>
  getDocumentYear(paper) < BILL_LINK_YEAR_LIMIT && Number(paper.prepay_id) > 0
export const getPaperDocumentUid = ({ type, id }: PaperDocument) => `${type?.toLowerCase()}-${id ?? ''}`

export function getDocumentDownloadPath(paper: PaperDocument, isStamped: boolean) {
  const kind = isBill(paper) ? 'bill' : paper.type?.toLowerCase()
  return `/document/download/${kind}/${(isStamped ? paper.file_path_stamp : paper.file_path) ?? ''}`
}

/** The newest first. Bills are numbered apart from the rest, so between the two only the month can tell. */
export function comparePaperDocuments(a: PaperDocument, b: PaperDocument) {
  if (isBill(a) === isBill(b)) return Number(b.id) - Number(a.id)
  return documentSorts.dateForSort(b) - documentSorts.dateForSort(a)
}

export function getDocumentOrderStatusName(status?: PaperOrderStatus) {
  if (status === 'SENT') return t('Отправлен')
  if (status === 'GROUP' || status === 'TRACK') return t('Ожидает трек')
  return status === 'NEW' || status === 'PRINTING' || status === 'POST' ? t('В обработке') : ''
}

/** Ordered and not sent yet. */
export const isOnOrder = ({ order_status = 'NO_STATUS' }: PaperDocument) =>
  ['NEW', 'PRINTING', 'POST', 'GROUP', 'TRACK'].includes(order_status)

export const getPaperDocumentSearchText = ({ type, order_status, document_number = '', ...paper }: PaperDocument) =>
  [
    getDocumentTypeName(type),
    getDocumentOrderStatusName(order_status),
    document_number,
    getDocumentTitle(type, document_number),
    getDocumentPeriod(paper.month, getDocumentYear(paper)),
  ].join(' ')

/** Sorts by the status codes, not by their translated names. */
export const compareStatusValues = (a = '', b = '') => a.toLowerCase().localeCompare(b.toLowerCase())

// Orders

export const getOrderTitle = (id: PaperOrder['id'] = '') => t('Пакет документов № {0}', [id])
export const formatOrderDate = ({ created_at }: PaperOrder) => formatDate(created_at, 'dd.MM.yyyy')
/** A parcel's number. It is a text: a number would lose digits. */
export const getOrderTrack = ({ track }: PaperOrder) => (Number(track) > 0 ? String(track) : '')
export const compareOrdersById = (a: PaperOrder, b: PaperOrder) => Number(b.id) - Number(a.id)
/** Compares the titles as texts: order 10 comes before order 9. */
export const compareOrderTitles = (a: PaperOrder, b: PaperOrder) =>
  getOrderTitle(a.id).localeCompare(getOrderTitle(b.id))

export function getOrderStatusName(status?: PaperOrderStatus) {
  if (status === 'CANCELED') return t('Отменен')
  if (status === 'ERROR') return t('В обработке')
  return getDocumentOrderStatusName(status) || (status?.toLowerCase() ?? '')
}

export function getOrderStatusColor(status?: PaperOrderStatus) {
  if (status === 'SENT') return 'text-success'
  return status === 'CANCELED' ? 'text-error' : 'text-warning'
}

export const getOrderSearchText = (order: PaperOrder) =>
  [formatOrderDate(order), getOrderTrack(order), getOrderStatusName(order.status), getOrderTitle(order.id)].join(' ')

/** How often papers are sent by themselves; empty: never. */
export type PostalPeriod = '' | 'MONTH' | 'QUARTER' | 'YEAR'

export function periodInEffect({ postal }: PaperSettings): PostalPeriod {
  if (!postal?.subscribed) return ''
  return postal.subscribe_type === 'MONTH' || postal.subscribe_type === 'QUARTER' ? postal.subscribe_type : 'YEAR'
}

// Electronic documents

export function getEdoStatusName(status?: EdoDocumentStatus) {
  if (status === 'INVITE' || status === 'SENT' || status === 'ARRIVED') return t('Ожидает подписи')
  if (status === 'ERROR') return t('Ошибка')
  if (status === 'DONE') return t('Подписан')
  return status === 'NOTES' ? t('Ведется спор') : t('Отправлен')
}

export function getEdoStatusColor(status?: EdoDocumentStatus) {
  if (status === 'DONE') return 'text-success'
  return status === 'ERROR' ? 'text-error' : 'text-warning'
}

const edoOrder: unknown[] = ['EDO_DOCUMENT_STATUS_UNKNOWN', 'INVITE', 'SENT', 'ARRIVED', 'ERROR', 'DONE', 'NOTES']
export const getEdoStatusRank = (status?: EdoDocumentStatus) => edoOrder.indexOf(status)

export const getDigitalDocumentSearchText = ({ type, status, number = '', month, year }: EdoDocument) =>
  [
    getDocumentTypeName(type),
    getEdoStatusName(status),
    number,
    getDocumentTitle(type, number),
    getDocumentPeriod(month, year),
  ].join(' ')

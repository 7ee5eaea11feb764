/** The accounting papers of an account, and the orders that send them by post. */
import type {
  DocumentType,
  EdoDocument,
  EdoDocumentStatus,
  PaperDocument,
  PaperOrder,
  PaperOrderStatus,
  PaperSettings,
} from '@/service-definitions/documentProtected.v1'
import { day, dayMs, moscowTime } from '../server/dates'
import { startJob, type Job } from '../server/jobs'
import { worldState, type World } from '../server/world'
import { customer } from './customer'

/**
 * Builds an account's papers from the kind of its world, and from them the postal orders and the
 * electronic documents. Orders hold the very objects that papers returns, so setStatus on an order
 * also marks the papers in that list. moveOn sets a stage and books its own next call through
 * startJob, keeping the job on the order.
 */
export const thisYear = () => Number(day().slice(0, 4))
const hasHistory = ({ kind }: World) => !['free', 'noemail', 'newbie', 'creating'].includes(kind)

/**
 * The facts are spread last, so they override the defaults. Paper 20 gets the amount "1270" (1000
 * + 20 * 13.5); without a year the number begins with a letter, as in "А-1".
 */
const paper = (
  id: number,
  type: DocumentType,
  year: number | undefined,
  month: number,
  facts?: Partial<PaperDocument>,
): PaperDocument => ({
  ...{ id, type, year, month, amount: String(1_000 + id * 13.5), document_number: `${year ?? 'А'}-${id}` },
  ...{ file_path: `${id}.pdf`, file_path_stamp: `${id}-stamp.pdf`, ...facts },
})

export const papers = worldState((world): PaperDocument[] => {
  if (!hasHistory(world)) return []
  const year = thisYear() - 1
  // Two papers a month: acts take the even ids 20 to 42 and prepayments the odd ids 21 to 43,
  // clear of the fixed ids 1 to 6. Index 0, 4 and 8 (January, May, September) give UTD_STATUS_1.
  const monthly = Array.from({ length: 12 }, (_, index) => [
    paper(20 + index * 2, index % 4 ? 'DOCUMENT_ACT' : 'UTD_STATUS_1', year, index + 1, {
      order_status: index < 4 ? 'SENT' : undefined,
    }),
    paper(21 + index * 2, 'PREPAY', year, index + 1),
  ])
  return [
    paper(1, 'ACT', undefined, 5, { file_path: '', file_path_stamp: '' }),
    ...(['PREPAY', 'ACT', 'INVOICE'] as const).map((type, index) => paper(2 + index, type, 2023, 11, { prepay_id: 2 })),
    paper(5, 'DOCUMENT_ACT_CORRECTION', 2024, 2, { amount: '0' }),
    paper(6, 'DOCUMENT_INVOICE', 2024, 2, { file_path_stamp: '' }),
    ...monthly.flat(),
  ]
})

interface KeptOrder {
  order: PaperOrder
  contents: PaperDocument[]
  job?: Job
}

/** The newest is being printed: it still looks cancellable, and is not. */
const firstStatuses: PaperOrderStatus[] = ['PRINTING', 'TRACK', 'CANCELED']
const trackOf = (id: number) => String(80_085_000_000_000 + id)

export const paperOrders = worldState((world): KeptOrder[] =>
  Array.from({ length: hasHistory(world) ? 26 : 0 }, (_, age) => {
    // Newest first: age 0 is order 26 in PRINTING, and from age 3, order 23, the status falls back
    // to SENT.
    const [id, status] = [26 - age, firstStatuses[age] ?? 'SENT']
    const order = {
      ...{ id, status, price: age % 3 ? '100' : '0', is_cancelable: status === 'PRINTING' },
      created_at: moscowTime(Date.now() - (age * 14 + 1) * dayMs),
      address: customer(world).postalAddress,
      track: status === 'SENT' ? trackOf(id) : '',
    }
    // Positions 1 to 3 are the papers with ids 2, 3 and 4, so this depends on the order of the
    // list in papers.
    return { order, contents: papers(world).slice(1, 4) }
  }),
)

export function setStatus({ order, contents }: KeptOrder, status: PaperOrderStatus) {
  Object.assign(order, {
    status,
    is_cancelable: status === 'NEW',
    track: status === 'SENT' ? trackOf(Number(order.id)) : '',
  })
  for (const sent of contents) sent.order_status = status
}

/** Moves an order on, by one stage every two minutes. */
export function moveOn(
  world: World,
  kept: KeptOrder,
  [status, ...later]: PaperOrderStatus[] = ['NEW', 'PRINTING', 'TRACK', 'SENT'],
) {
  setStatus(kept, status!)
  // With the default stages NEW applies at once and SENT after six minutes. The job is replaced at
  // each stage, so kept.job is the one still due; after the last stage nothing more is booked.
  if (later.length) kept.job = startJob(world, 120_000, () => moveOn(world, kept, later))
}

export const paperSettings = worldState((): PaperSettings => ({ postal: { subscribed: false } }))

const edoStatuses: EdoDocumentStatus[] = [
  'DONE',
  'INVITE',
  'SENT',
  'ARRIVED',
  'ERROR',
  'NOTES',
  'EDO_DOCUMENT_STATUS_UNKNOWN',
]
/**
 * The status follows the position before the reversal, and the eighth paper starts again at DONE.
 * The uid is built from ids, so it stays the same between calls.
 */
export const edoDocuments = (world: World): EdoDocument[] =>
  papers(world)
    .map(({ id, type, year, month, amount, document_number }, index) => ({
      ...{ type, year, month, amount, number: document_number, status: edoStatuses[index % edoStatuses.length] },
      uid: `6f1c2a7e-${world.id}-${id}`,
    }))
    .reverse()

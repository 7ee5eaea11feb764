/*
 * Shows the account's papers, takes and cancels orders to have them posted, and serves them as PDF
 * files. An order is kept as a record with the part shown to the customer, the papers in it and
 * possibly a job; createOrder adds the record and hands it to moveOn, and cancelOrder later reads
 * the status and the job from it. The PDF files aren't stored: each download builds one page from
 * a line of text.
 */
import {
  ContractServiceHttpClient,
  EdoServiceHttpClient,
  PaperServiceHttpClient,
  type PaperDocument,
} from '@/service-definitions/documentProtected.v1'
import { customer, money, ownerDetails } from '../account/customer'
import { edoDocuments, moveOn, paperOrders, papers, paperSettings, setStatus } from '../account/documents'
import { moscowTime } from '../server/dates'
import { implement, implementPath } from '../server/implement'
import type { World } from '../server/world'

/** One page with one line of Latin text. */
const pdfOf = (line: string) => `%PDF-1.4
1 0 obj <</Type /Catalog /Pages 2 0 R>> endobj
2 0 obj <</Type /Pages /Kids [3 0 R] /Count 1>> endobj
3 0 obj <</Type /Page /Parent 2 0 R /MediaBox [0 0 595 842] /Contents 4 0 R
/Resources <</Font <</F <</Type /Font /Subtype /Type1 /BaseFont /Helvetica>> >> >> >> endobj
4 0 obj <</Length ${line.length + 30}>> stream
BT /F 16 Tf 72 760 Td (${line}) Tj ET
endstream endobj
trailer <</Root 1 0 R>>
%%EOF`

/** Papers are sent for nothing, to those who have so much on their balance. */
const neededBalance = 1_150

/**
 * The id may come as text, so it is compared as a number, and the type must match as well.
 */
const findPaper = (world: World, { id, type }: { id?: PaperDocument['id']; type?: string }) =>
  papers(world).find((paper) => paper.id === Number(id) && paper.type === type)
const findOrder = (world: World, id: unknown) => paperOrders(world).find(({ order }) => order.id === Number(id))

export default [
  ...implement(PaperServiceHttpClient, {
    getDocuments: (_, world) => ({ document: papers(world) }),
    getRelatedDocuments(request, world) {
      // Papers are related when they share a prepay_id. An unknown paper, or one without that id,
      // gives an empty list, not an error.
      const own = findPaper(world, request)
      return {
        document: papers(world).filter((paper) => paper !== own && own?.prepay_id && paper.prepay_id === own.prepay_id),
      }
    },
    getOrders: (_, world) => ({ order: paperOrders(world).map(({ order }) => order) }),
    getOrderDetails: ({ id }, world, call) => ({ document: (findOrder(world, id) ?? call.fail(404)).contents }),
    createOrder({ item, address, save_address }, world) {
      // A paper that isn't found adds nothing, so a shorter list betrays it: three wanted with one
      // unknown leave two, and the order is refused below.
      const contents = item.flatMap((wanted) => findPaper(world, wanted) ?? [])
      if (!address || !item.length) return { error: { code: 'CODE_UNSPECIFIED' } }
      if (contents.length < item.length) return { error: { code: 'DOCUMENT_NOT_FOUND' } }
      if (money(world).balance < neededBalance) return { error: { code: 'INSUFFICIENT_FUNDS' } }
      // Comes after all the refusals, so a failed order doesn't change the customer's address.
      if (save_address) customer(world).postalAddress = address
      // Numbers run on from the count of orders. They stay unique because a cancelled order
      // remains in the list with another status.
      const kept = {
        order: { id: paperOrders(world).length + 1, created_at: moscowTime(), price: '0', address },
        contents,
      }
      paperOrders(world).push(kept)
      moveOn(world, kept)
      return { success: {} }
    },
    cancelOrder({ id }, world) {
      const kept = findOrder(world, id)
      if (!kept) return { error: { code: 'CODE_UNSPECIFIED' } }
      // Once the status has moved on from NEW, the order can't be taken back.
      if (kept.order.status !== 'NEW') return { error: { code: 'ALREADY_CONFIRMED' } }
      // The job is stopped before the status is set.
      kept.job?.cancel()
      setStatus(kept, 'CANCELED')
      return {}
    },
    getSettings: (_, world) => paperSettings(world),
    setEmailSubscriptionStatus: () => ({}),
    setPostalSubscriptionStatus({ enabled, type }, world) {
      // Replaces the whole setting, so the type is taken from this request even when the
      // subscription is switched off.
      paperSettings(world).postal = { subscribed: enabled, subscribe_type: type }
      return {}
    },
  }),

  ...implement(EdoServiceHttpClient, { getDocuments: (_, world) => ({ document: edoDocuments(world) }) }),

  ...implementPath('GET', '/document/download/{kind}/{file}', ({ kind, file }, _, call) => {
    call.setHeader('content-type', 'application/pdf')
    // Brackets and backslashes have a meaning inside a PDF string and would break the page. With
    // Latin letters alone, the length written into the file in characters is also its length in
    // bytes.
    return Buffer.from(pdfOf(`${kind} ${file}`.replace(/[^\w .-]/g, '')))
  }),

  ...implement(ContractServiceHttpClient, {
    updateContractDetails({ signatory_basis: basis, signatory_position: position, signatory_full_name }, world) {
      ownerDetails(world).contract_signatory = { basis, position, full_name: signatory_full_name }
      return { success: {} }
    },
  }),

  ...implementPath('GET', '/document/download/contract', (_, world, call) => {
    call.setHeader('content-type', 'application/pdf')
    // Makes the browser save the file under this name instead of opening it.
    call.setHeader('content-disposition', 'attachment; filename="contract.pdf"')
    return Buffer.from(pdfOf(`Contract with ${world.login}`))
  }),
]

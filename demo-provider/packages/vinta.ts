/** Orders to change the administrator of domains. */
import { randomUUID } from 'node:crypto'
import type { DomainPerson } from '@/service-definitions/domainPersons'
import { AdministratorServiceHttpClient, type ChangeAdministratorOrder } from '@/service-definitions/vinta.v1'
import { personControls } from '../account/domains/administrators'
import { awaitNewAdministrator, awaitStatement, changeOrders } from '../account/domains/changeOrders'
import { confirmAdministrator, domainsOfAdministrator, openOperation } from '../account/domains/identityOperations'
import { refuse } from '../account/domains/orders'
import { toKey } from '../account/domains/registry'
import { moscowTime } from '../server/dates'
import { implement, implementPath } from '../server/implement'
import { nextId, type World } from '../server/world'

/**
 * An order is open while it waits for anybody: the paper, the new administrator or the current
 * one. The result is a truthy value rather than a strict boolean.
 */
const isOpen = (order: ChangeAdministratorOrder) =>
  order.pending || order.new_admin_pending || order.current_admin_pending
/**
 * Persons are reached through the controls of their domains; when one person appears in several,
 * the first match is taken.
 */
const findPerson = (world: World, id: number) => personControls(world).find(({ person }) => person.id === id)?.person

function startConfirmation(world: World, name: 'bind' | 'update', personId: number) {
  const administrator = findPerson(world, personId)
  if (!administrator) return refuse('_')
  const domains = domainsOfAdministrator(world, administrator)
  // Runs later, when the operation is carried out, and reads the contact fields from the person it
  // is then given. An update passes on three fields; a bind passes an empty change and so only
  // confirms.
  const apply = ({ post_address, sms_security_phone, security_email }: DomainPerson) =>
    confirmAdministrator(
      world,
      administrator,
      name === 'update' ? { post_address, sms_security_phone, security_email } : {},
    )
  return { success: { token: openOperation(world, { name, administrator, domains, apply }) } }
}

const service = implement(AdministratorServiceHttpClient, {
  getChangeOrders: (_, world) => ({ success: { change_administrator_order: changeOrders(world) } }),
  makeChangeOrder(request, world) {
    // Request names, controls and earlier orders all go through toKey, so they are compared in one
    // form.
    const names = request.fqdn.map(toKey)
    const controls = personControls(world).filter(({ fqdn }) => names.includes(toKey(fqdn)))
    // An empty request is refused, and so is one where a name has no control: two names with one
    // control found end here.
    if (!names.length || controls.length < names.length) return { error: 'INTERNAL_ERROR' }
    // One order has one current administrator, so the domains must share a single person hash.
    if (new Set(controls.map(({ person }) => person.hash)).size > 1) return { error: 'DOMAIN_PERSONS_ARE_DIFFERENT' }
    // Sharing one domain is enough for an earlier order to count, even if the rest differ.
    const earlier = changeOrders(world).filter((order) => order.fqdn.some((fqdn) => names.includes(toKey(fqdn))))
    // Approved orders block although they no longer wait for anybody. Canceled ones that were
    // never approved or completed don't, so the customer can try again.
    if (earlier.some((order) => isOpen(order) || order.approved)) return { error: 'ACTIVE_ORDER_ALREADY_EXISTS' }
    if (earlier.some(({ completed }) => completed)) {
      // A single .su name among several is enough to choose the code for .su.
      const isSu = names.some((name) => name.endsWith('.su'))
      return { error: isSu ? 'ADMIN_CHANGE_COOLDOWN_ACTIVE_FOR_SU' : 'ADMIN_CHANGE_COOLDOWN_ACTIVE' }
    }
    // Holds the details of the person or company, not a boolean; just its presence matters below.
    const isOnPaper = request.physical_person ?? request.legal_entity
    // The request is spread first, so the id and the creation time set here win over fields of the
    // same name. A paper order starts as pending with a link to its form, the other kind waits for
    // the new administrator with a token.
    const order: ChangeAdministratorOrder = {
      ...request,
      id: nextId(),
      created_at: moscowTime(),
      ...(isOnPaper
        ? { pending: true, application_form_link: randomUUID() }
        : { new_admin_pending: { token: randomUUID() } }),
    }
    changeOrders(world).push(order)
    // The order is already in the list, and the same object is passed on to whichever step has to
    // follow.
    if (isOnPaper) awaitStatement(world, order)
    else awaitNewAdministrator(world, order)
    return { success: { change_administrator_order: order } }
  },
  cancelChangeOrder({ id }, world) {
    const order = changeOrders(world).find((order) => order.id === Number(id))
    // An unknown order and one that is already closed get the same answer.
    if (!order || !isOpen(order)) return { error: 'INTERNAL_ERROR' }
    // The three waiting marks must be cleared along with the cancel mark: isOpen looks at them
    // alone, and one left behind would block the next order for the same domain.
    Object.assign(order, {
      canceled: true,
      pending: undefined,
      new_admin_pending: undefined,
      current_admin_pending: undefined,
    })
    return { success: {} }
  },
  createPaperlessOrder: () => ({ success: { application_form_link: randomUUID() } }),
  examineNormalization: ({ domain_person_id }, world) =>
    findPerson(world, domain_person_id) ? { success: {} } : refuse('NOT_FOUND'),
  createEsiaBind({ domain_person_id }, world) {
    // An unknown person slips past this test through the optional chaining and is refused inside
    // startConfirmation.
    if (findPerson(world, domain_person_id)?.is_esia_confirmed) return refuse('ACTIVE_BIND_ALREADY_EXISTS')
    return startConfirmation(world, 'bind', domain_person_id)
  },
  correction: ({ domain_person_id }, world) => startConfirmation(world, 'update', domain_person_id),
})

/**
 * The link in the path is not read, so every link shows the same page. The result is a list, to be
 * spread into the export.
 */
const statementPage = (path: string, title: string) =>
  implementPath('GET', path, () => `<!doctype html><meta charset="utf-8"><title>${title}</title><h1>${title}</h1>`)

export default [
  ...service,
  ...statementPage('/domains/application/{link}', 'Заявление на смену администратора'),
  ...statementPage('/domains/paperless/{link}', 'Заявление на безбумажное переоформление'),
]

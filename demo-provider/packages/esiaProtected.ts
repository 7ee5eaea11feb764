/** Identity operations, and the state's portal: a page with a button for each outcome. */
import { randomUUID } from 'node:crypto'
import { escapeHtml } from '@/core/text/html'
import { OperationServiceHttpClient, type GetResponse, type IdentityInfo } from '@/service-definitions/esiaProtected'
import { company, owner } from '../account/domains/administrators'
import { identityOperations, openOperation, type IdentityOperation } from '../account/domains/identityOperations'
import { refuse } from '../account/domains/orders'
import {
  accountOf,
  outcomes,
  toAdministrator,
  toOrgInfo,
  toOutcome,
  toUserInfo,
} from '../account/domains/portalAccounts'
import { implement, implementOpenPath, type Call } from '../server/implement'
import type { World } from '../server/world'

/**
 * Both the login form and the logout lead back here.
 */
const returnPath = '/domains/callback/esia'
/**
 * So many reads of a sign-in still answer FETCHING. As get counts a read before judging it, the
 * third read is the first to show the outcome.
 */
const slowReads = 2

/**
 * Built from the request's own headers, so links lead to the host the browser used; a proxy tells
 * the outer scheme.
 */
const portal = (call: Call) => `${call.headers['x-forwarded-proto'] ?? 'http'}://${call.headers.host}/state-portal`
const loginUrl = (call: Call, state: string) => `${portal(call)}/login?state=${state}`

/** A token such as "bind-stranger" or "update-no-inn" is an operation that is back from the portal with that outcome. */
function openSample(world: World, token: string) {
  const [, name, ending] = /^(bind|register|update|renew|handover)-(.+)$/.exec(token) ?? []
  const outcome = toOutcome(ending)
  if (!outcome) return
  const domains = Array.from({ length: 12 }, (_, index) => `sample${12 - index}-${world.login}.ru`)
  // A registration has no administrator to compare with. Outcomes about organisations or the INN
  // need a company on record, the others a person.
  const administrator = name === 'register' ? undefined : /organisations|inn/.test(outcome) ? company : owner
  // The empty apply means that confirming a sample changes no domain.
  openOperation(
    world,
    { name: name as IdentityOperation['name'], administrator, domains, renewFqdn: domains[0], apply() {} },
    token,
  )
  const operation = identityOperations(world).get(token)!
  operation.signIn = { state: operation.state, code: token, outcome }
  // Starts past the slow reads, so a sample shows its outcome at the first request.
  operation.reads.set(token, slowReads + 1)
}

function find(world: World, token: string, call: Call) {
  // A sample is opened once; later requests find the same operation with its progress.
  if (!identityOperations(world).has(token)) openSample(world, token)
  return identityOperations(world).get(token) ?? call.fail(404)
}

/**
 * An operation without isWanted isn't revoked by it: the answer must be exactly false.
 */
const isRevoked = ({ isWanted, signIn }: IdentityOperation) => isWanted?.() === false || signIn?.outcome === 'revoked'

function recordOf({ administrator }: IdentityOperation): IdentityInfo {
  if (!administrator) return {}
  return administrator.company_name ? { org_info: toOrgInfo(administrator) } : { user_info: toUserInfo(administrator) }
}

function compare(operation: IdentityOperation, call: Call): { status: GetResponse['status']; info: IdentityInfo } {
  // Needs a sign-in, so stateOf must answer NEW before it gets here.
  const { state, outcome } = operation.signIn!
  const account = accountOf(outcome, operation.administrator)
  const orgs = account.orgs.map((org, place) => {
    // Each organisation gets a state of its own, the operation's state with its place: the second
    // one under "abc" is "abc.1". Signing in with it chooses that organisation.
    const own = `${operation.state}.${place}`
    return { ...org, state: own, esia_url: loginUrl(call, own) }
  })
  const { user_info, org_info } = recordOf(operation)
  const info = { user_info, org_info, registry_user_info: { ...account.person, orgs } }
  if (!operation.administrator) return { status: 'FETCHED', info }

  // With a chosen organisation that one alone is compared; with the plain state, any of the
  // person's organisations may match.
  const actedFor = orgs.some((org) => org.state === state) ? orgs.filter((org) => org.state === state) : orgs
  const not_matched_fields = user_info
    ? (['fio', 'document', 'birthday'] as const).filter((name) => user_info[name] !== account.person[name])
    : actedFor.some(({ name }) => name === org_info!.name)
      ? []
      : ['name', 'inn']
  return { status: not_matched_fields.length ? 'NOT_MATCHED' : 'MATCHED', info: { ...info, not_matched_fields } }
}

/**
 * The order decides: approval and revocation outrank whatever the sign-in says, and an outcome is
 * shown after the slow reads have passed.
 */
function stateOf(operation: IdentityOperation, call: Call): Omit<GetResponse, 'success'> & { info?: IdentityInfo } {
  const { signIn } = operation
  if (operation.isApproved) return { status: 'APPROVED' }
  if (isRevoked(operation)) return { status: 'REVOKED' }
  if (!signIn) return { status: 'NEW' }
  if (signIn.outcome === 'endless' || operation.reads.get(signIn.code)! <= slowReads) return { status: 'FETCHING' }
  if (signIn.outcome === 'unverified') return { status: 'FAILED', ...refuse('UNVERIFIED_ACCOUNT') }
  if (signIn.outcome === 'limited') return refuse('RATE_LIMITED')
  return signIn.outcome === 'failed' ? { status: 'FAILED' } : compare(operation, call)
}

const service = implement(OperationServiceHttpClient, {
  get({ access_token, code, state }, world, call) {
    const operation = find(world, access_token, call)
    if (code && state && !operation.isApproved && !isRevoked(operation)) {
      // A code from the login page is an outcome, a dot and a random part, so the text before the
      // dot tells what happened.
      const outcome = toOutcome(code.split('.')[0])
      // The part before the dot also drops an organisation's place, so "abc.1" is accepted for
      // "abc". A state issued before a relogin no longer matches.
      if (!outcome || state.split('.')[0] !== operation.state) return refuse('INVALID_STATE')
      operation.signIn = { state, code, outcome }
    }
    const { signIn, reads, renewFqdn } = operation
    // Must precede stateOf, which expects a count for the current code. Each new code starts from
    // nothing.
    if (signIn) reads.set(signIn.code, (reads.get(signIn.code) ?? 0) + 1)
    // Statuses that bring no comparison still show the administrator on record, if there is one.
    const { info = recordOf(operation), ...verdict } = stateOf(operation, call)
    const inForce = signIn?.state ?? operation.state
    return {
      ...verdict,
      operation_name: operation.name,
      success: {
        state: inForce,
        esia_url: loginUrl(call, inForce),
        logout_url: `${portal(call)}/logout`,
        owners: operation.domains.map((entity) => ({ entity })),
        parameter: operation.name === 'renew' ? [{ key: 'renew_fqdn', value: renewFqdn }] : [],
        info,
      },
    }
  },
  confirm({ access_token }, world, call) {
    const operation = find(world, access_token, call)
    const { status, info } = stateOf(operation, call)
    if (status === 'APPROVED' || status === 'REVOKED') return call.fail(404)
    // With these two statuses stateOf has come through compare, so the info and the sign-in used
    // below are present.
    if (status !== 'MATCHED' && status !== 'FETCHED') return refuse('_')
    operation.isApproved = true
    const person = info!.registry_user_info!
    // Stays undefined after a sign-in with the plain state, and the person alone becomes the
    // administrator.
    const org = person.orgs?.find(({ state }) => state === operation.signIn!.state)
    operation.apply(toAdministrator(person, org))
    return { success: {} }
  },
  relogin({ access_token }, world, call) {
    const operation = find(world, access_token, call)
    if (operation.isApproved || isRevoked(operation)) return call.fail(404)
    if (operation.signIn?.outcome === 'limited') return refuse('RATE_LIMITED')
    // The new state makes earlier login links useless, and without a sign-in the operation is NEW
    // again.
    const login_state = (operation.state = randomUUID())
    operation.signIn = undefined
    const logout = { logout_url: `${portal(call)}/logout`, logout_state: randomUUID() }
    return { success: { login_url: loginUrl(call, login_state), login_state, ...logout } }
  },
})

function loginPage(state: string) {
  // A pressed button sends its own name and value with the form, so an outcome travels as "code"
  // and a refusal as "error".
  const button = (title: string, name: string, value: string) =>
    `<p><button name="${name}" value="${value}">${title}</button>`
  return `<!doctype html><html lang="ru"><meta name="viewport" content="width=device-width"><title>Демо-портал</title>
    <h1>Демо-портал: кто входит?</h1>
    <form action="${returnPath}"><input type="hidden" name="state" value="${escapeHtml(state)}">
    ${Object.entries(outcomes)
      .map(([outcome, title]) => button(title, 'code', `${outcome}.${randomUUID()}`))
      .join('')}
    ${button('Отказать в доступе', 'error', 'access_denied')}</form>`
}

export default [
  ...service,
  ...implementOpenPath('GET', '/state-portal/login', ({ state }) => loginPage(String(state))),
  ...implementOpenPath('GET', '/state-portal/logout', (_, _world, call) => {
    // The header must be set first, since fail ends the request; with status 302 it serves as a
    // redirect.
    call.setHeader('location', returnPath)
    return call.fail(302)
  }),
]

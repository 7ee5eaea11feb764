/** What a reply about an operation says. */
import type { GetResponse, IdentityInfo } from '@/service-definitions/esiaProtected'
import { toShownName } from '../../domainRules'
import { EsiaFlow } from '../flows'
import type { AdministratorKind } from './esiaStore'

/** The back end's `operation_name` of each flow. */
const operationNames: Record<EsiaFlow, string> = {
  bind: 'bind',
  register: 'register',
  update: 'update',
  renew: 'renew',
  'change-administrator': 'handover',
}

/** A page must not confirm a handover under the heading of a renewal. */
export function isOfOtherFlow({ status, error, success, operation_name }: GetResponse, flow: EsiaFlow) {
  const isUnusable = status === 'REVOKED' || error?.code === 'ACCESS_REVOKED' || error?.code === 'INVALID_STATE'
  return !isUnusable && Boolean(success ?? operation_name) && operation_name !== operationNames[flow]
}

export const isOver = ({ status }: GetResponse) => status === 'APPROVED' || status === 'REVOKED'

export const domainsOf = ({ success }: GetResponse) =>
  (success?.owners ?? []).flatMap(({ entity }) => (entity ? toShownName(entity) : []))

export const renewDomainsOf = ({ success }: GetResponse) =>
  (success?.parameter ?? []).flatMap(({ key, value }) => (key === 'renew_fqdn' && value ? toShownName(value) : []))

export const orgsOf = (info: IdentityInfo | undefined) => info?.registry_user_info?.orgs ?? []

/** The organisation on whose behalf the sign-in in force was made. */
export const orgInForce = ({ success }: GetResponse) =>
  orgsOf(success?.info).find(({ state }) => state && state === success?.state)

/** The person or organisation on whose behalf a confirmation would go. */
export const signatoryOf = (reply: GetResponse) =>
  [reply.success?.info?.registry_user_info?.fio, orgInForce(reply)?.name].join('\n')

/** Whether a person or an organisation confirms. A new domain has no holder yet: there organisations win. */
export function kindOf(info: IdentityInfo | undefined, flow: EsiaFlow): AdministratorKind | undefined {
  const hasOrgs = orgsOf(info).length > 0
  if (info?.user_info && !(hasOrgs && flow === EsiaFlow.Register)) return 'Physical'
  if (info?.org_info || hasOrgs) return 'Legal'
  return info?.registry_user_info && 'Physical'
}

/** A person or organisation on whose behalf the customer can go on. */
export interface Identity {
  id: string
  label: string
  type: AdministratorKind
  /** The portal's page for an organisation's sign-in. */
  esiaUrl?: string
  state?: string
}

export function identitiesOf(info: IdentityInfo | undefined, flow: EsiaFlow, hidesPerson = false): Identity[] {
  const orgs = orgsOf(info)
  const fio = info?.registry_user_info?.fio
  const person: Identity[] =
    orgs.length && fio && !hidesPerson ? [{ id: 'personal', label: fio, type: 'Physical' }] : []
  return person.concat(
    orgs
      .filter(({ type }) => flow !== EsiaFlow.Bind || type !== 'BUSINESS')
      .map(({ inn, name = '', type, esia_url, state }) => ({
        id: inn || name,
        label: name,
        type: type === 'BUSINESS' ? 'Business' : 'Legal',
        esiaUrl: esia_url,
        state,
      })),
  )
}

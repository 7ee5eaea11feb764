import { defineTopicStore } from '@/session/topicStore'
import { EsiaFlow, toFlow } from '../flows'

export type AdministratorKind = 'Physical' | 'Legal' | 'Business'

/** What the portal hands back. */
export interface SignIn {
  code: string
  state: string
}

interface Trip {
  flow: EsiaFlow
  token: string
  expectedState: string
  /** The customer signs in on behalf of an organisation. */
  isForOrganisation?: boolean
}

interface FlowRecord extends Trip {
  version: number
  /** "relogin": the portal signs the customer out first, and `nextUrl` is its sign-in. */
  phase: 'authorization' | 'relogin'
  nextUrl?: string
  administratorKind?: AdministratorKind
  code?: string
}

const version = 1
const recordKey = 'zorun-esia-flow'
const cacheKey = 'zorun-esia-sign-ins'

function read(key: string): unknown {
  try {
    return JSON.parse(sessionStorage.getItem(key) ?? '')
  } catch {
    return undefined
  }
}

function readRecord() {
  const record = read(recordKey) as Partial<FlowRecord> | undefined
  const isValid =
    record?.version === version && typeof record.token === 'string' && typeof record.expectedState === 'string'
  return isValid ? (record as FlowRecord) : undefined
}
const write = (record: FlowRecord) => sessionStorage.setItem(recordKey, JSON.stringify(record))

function recordOf(token: string) {
  const record = readRecord()
  return record?.token === token ? record : undefined
}
function merge(token: string, fields: Partial<FlowRecord>) {
  const record = recordOf(token)
  if (record) write({ ...record, ...fields })
}

function getCachedSignIns() {
  const cached = read(cacheKey)
  return Array.isArray(cached) ? (cached as (SignIn | null)[]).flatMap((signIn) => (signIn?.state ? signIn : [])) : []
}

/** What a flow needs to find its way back from the portal. It lies in the tab's session storage, and names nobody. */
export const useEsiaStore = defineTopicStore('esia', (topic) => {
  /** For as long as there is no record of the operation. */
  const lastKind = topic.state<AdministratorKind | undefined>(() => undefined)
  const restoreAdminType = (token: string) =>
    (recordOf(token) ?? { administratorKind: lastKind.value }).administratorKind
  function saveAdminType(token: string, administratorKind: AdministratorKind | undefined) {
    lastKind.value = administratorKind
    merge(token, { administratorKind })
  }

  const start = (trip: Trip, phase: FlowRecord['phase'], nextUrl?: string) =>
    write({ version, phase, ...trip, nextUrl, administratorKind: restoreAdminType(trip.token) })

  const clearSession = () => sessionStorage.removeItem(recordKey)
  const clearCache = () => sessionStorage.removeItem(cacheKey)
  topic.onReset(clearSession)
  topic.onReset(clearCache)

  return {
    startAuthorization: (trip: Trip) => start(trip, 'authorization'),
    startRelogin: (trip: Trip, nextUrl: string) => start(trip, 'relogin', nextUrl),
    /** Answers once. */
    consumeReloginUrl() {
      const record = readRecord()
      if (record?.phase !== 'relogin' || !record.nextUrl) return undefined
      write({ ...record, phase: 'authorization', nextUrl: undefined })
      return record.nextUrl
    },
    getReturnContext() {
      const record = readRecord()
      return record && { token: record.token, state: record.expectedState, flow: toFlow(record.flow) ?? EsiaFlow.Bind }
    },
    wasForOrganisation: (token: string) => Boolean(recordOf(token)?.isForOrganisation),

    getStoredCodeState(token: string): Partial<SignIn> {
      const record = recordOf(token)
      return { code: record?.code, state: record?.expectedState || undefined }
    },
    saveCodeState: (token: string, { code, state }: SignIn) =>
      merge(token, { code, expectedState: state, phase: 'authorization' }),

    saveAdminType,
    restoreAdminType,
    removeAdminType: (token: string) => saveAdminType(token, undefined),
    clearSession,

    /** The sign-ins of this flow: one who acts for several organisations goes to the portal once for each. */
    getCachedSignIns,
    addSignInToCache(signIn: SignIn) {
      const others = getCachedSignIns().filter(({ state }) => state !== signIn.state)
      sessionStorage.setItem(cacheKey, JSON.stringify([...others, signIn]))
    },
    clearCache,
  }
})

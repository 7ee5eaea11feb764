import { computed, onScopeDispose, reactive, ref, shallowRef } from 'vue'
import { useRoute, useRouter } from 'vue-router'
import { GlobalErrorHandler } from '@/core/errors/errorHandler'
import { isNotFound } from '@/core/errors/errors'
import { outcomeOf } from '@/core/changes/outcome'
import { t } from '@/core/text/i18n'
import type { GetResponse } from '@/service-definitions/esiaProtected'
import { usePolling } from '@/session/usePolling'
import { showErrorPage } from '@/shell/routing/errorPage'
import { usePresence } from '@/uikit/actions/usePresence'
import { showNotification } from '@/uikit/feedback/notifications'
import { useStepHistory } from '../../useStepHistory'
import { warnOfFailure } from '../failure'
import type { EsiaFlow } from '../flows'
import { supportLink, type TicketText } from '../tickets'
import { useEsiaStore, type SignIn } from './esiaStore'
import * as operation from './operation'
import { portalAddress } from './portal'
import { fetchOperation, rateLimitText, useEsiaOperation } from './useEsiaOperation'
import { useFlowEnd } from './useFlowEnd'

export interface EsiaFlowOptions {
  /** The list of identities leaves out the person himself. */
  isHiddenPhysicalIdentity?: boolean
  /** The customer chooses among his organisations. */
  supportsSelectIdentity?: boolean
  /** If none of his organisations is the administrator, a screen says so. */
  supportsNoProfile?: boolean
  notMatchedTicketText?: TicketText
}

type EsiaScreen =
  | 'FETCHING'
  | 'NEW'
  | 'SELECT_IDENTITY'
  | 'CONFIRM'
  | 'NOT_MATCHED'
  | 'NO_PROFILE'
  | 'FAILED'
  | 'UNVERIFIED_ACCOUNT'

const pollDelay = 3000
const pollLimit = 40

export type EsiaFlowModel = ReturnType<typeof useEsiaFlow>

/** One confirmation: follows the operation, decides which screen shows, and does what the customer asks there. */
export function useEsiaFlow(flow: EsiaFlow, token: string, options: EsiaFlowOptions) {
  const route = useRoute()
  const router = useRouter()
  const store = useEsiaStore()
  const driver = useEsiaOperation(flow, token)
  const end = useFlowEnd(flow)
  const { isHere } = usePresence()

  const screen = ref<EsiaScreen>('FETCHING')
  const isLoading = ref(true)
  const reply = shallowRef<GetResponse>({})
  const isPhysical = ref((store.restoreAdminType(token) ?? 'Physical') === 'Physical')
  const pollCount = ref(0)
  let signIn: SignIn | undefined

  const info = computed(() => reply.value.success?.info)
  const orgs = computed(() => operation.orgsOf(info.value))
  const actsForOrgs = computed(() => !isPhysical.value && orgs.value.length > 0)
  const identities = computed(() => operation.identitiesOf(info.value, flow, options.isHiddenPhysicalIdentity))
  const selectedOrg = computed(() => {
    if (isPhysical.value) return undefined
    return operation.orgInForce(reply.value) ?? orgs.value.find(({ inn }) => inn && inn === info.value?.org_info?.inn)
  })

  /** One action at a time. That which leaves for the portal never ends. */
  const action = ref<'authorize' | 'select' | 'confirm'>()
  const isBusy = computed(() => Boolean(action.value) || driver.isRetrying.value || driver.isLeaving.value)
  async function run(name: NonNullable<typeof action.value>, act: () => Promise<unknown>) {
    if (isBusy.value) return
    action.value = name
    try {
      await act()
    } catch (error) {
      if (isNotFound(error)) await end.expired()
      else warnOfFailure(error)
    } finally {
      if (!driver.isLeaving.value) action.value = undefined
    }
  }

  /** Whether the list of identities is shown. It holds organisations only, so not for domains of a natural person. */
  const hasChoice = () =>
    options.supportsSelectIdentity && identities.value.length > 0 && operation.kindOf(info.value, flow) === 'Legal'
  const showIdentities = () => void (screen.value = 'SELECT_IDENTITY')
  const chooseAnother = () => void (isBusy.value || showIdentities())
  const addStep = useStepHistory(() => {
    if (!hasChoice() || screen.value !== 'CONFIRM') return false
    chooseAnother()
    return true
  })

  function showData() {
    const [first] = orgs.value
    if (options.supportsSelectIdentity && actsForOrgs.value && !operation.orgInForce(reply.value))
      return showIdentities()
    // The portal tells an organisation's data only to one who signs in for it. A second trip would tell no more.
    if (options.supportsNoProfile && actsForOrgs.value && !first!.inn && !store.wasForOrganisation(token))
      return driver.authorizeGosuslugi({ esiaUrl: first!.esia_url, state: first!.state, isForOrganisation: true })
    if (hasChoice() && screen.value !== 'CONFIRM') addStep()
    screen.value = 'CONFIRM'
  }

  async function apply() {
    const { status, error } = reply.value
    pollCount.value = status === 'FETCHING' && !error ? pollCount.value + 1 : 0
    if (operation.isOver(reply.value)) return end.foundOver(reply.value)
    if (pollCount.value >= pollLimit) throw new Error('The data of the portal have not come')

    if (error?.code === 'RATE_LIMITED') showNotification({ type: 'error', message: rateLimitText() })
    if (error?.code === 'UNVERIFIED_ACCOUNT') screen.value = 'UNVERIFIED_ACCOUNT'
    else if (error && error.code !== 'RATE_LIMITED') screen.value = 'FAILED'
    else if (status === 'NEW') screen.value = 'NEW'
    else if (status === 'MATCHED' || status === 'FETCHED') showData()
    else if (status === 'NOT_MATCHED')
      screen.value = actsForOrgs.value && options.supportsNoProfile ? 'NO_PROFILE' : 'NOT_MATCHED'
    else screen.value = pollCount.value ? 'FETCHING' : 'FAILED'
  }

  async function take(newest: GetResponse) {
    if (operation.isOfOtherFlow(newest, flow)) return showErrorPage(404)
    reply.value = newest
    const kind = operation.kindOf(info.value, flow)
    if (kind) {
      isPhysical.value = kind === 'Physical'
      store.saveAdminType(token, kind)
    }
    await apply()
  }

  async function load() {
    try {
      const newest = await fetchOperation(token, signIn)
      if (isHere()) await take(newest)
    } catch (error) {
      const isBeingFetched = pollCount.value > 0 && pollCount.value < pollLimit
      // The provider goes on collecting the data while the customer is in a tunnel.
      if (isBeingFetched && outcomeOf(error) === 'unknown') return void pollCount.value++
      pollCount.value = 0
      if (isNotFound(error)) return end.expired()
      if (GlobalErrorHandler.isThrowable(error)) return GlobalErrorHandler.handleError(error)
      screen.value = 'FAILED'
      if (isHere()) warnOfFailure(error)
    }
  }
  usePolling({ ask: load, interval: pollDelay, waitsFirst: true, when: () => pollCount.value > 0 })

  async function open() {
    signIn = await driver.resolveCodeState()
    if (!isHere()) return
    if (signIn) store.addSignInToCache(signIn)
    isLoading.value = !signIn
    if (route.query.error) screen.value = 'FAILED'
    else await load()
    isLoading.value = false
  }
  void open()

  onScopeDispose(() => {
    if (driver.isLeaving.value) return
    store.removeAdminType(token)
    store.clearSession()
    store.clearCache()
  })

  async function authorize() {
    const newest = await fetchOperation(token).catch(() => reply.value)
    if (operation.isOver(newest)) return end.foundOver(newest)
    const { esia_url, state, logout_url } = (newest.success?.esia_url ? newest : reply.value).success ?? {}
    driver.authorizeGosuslugi({ esiaUrl: esia_url, state, logoutUrl: logout_url })
  }

  const relogin = () => driver.relogin({ onRevoked: end.expired })

  /** A confirmation names nobody: it goes for the sign-in in force, so that one has to be the chosen one. */
  async function selectIdentity({ type, state, esiaUrl }: operation.Identity) {
    const isPerson = type === 'Physical'
    const isChosen = (other?: string) =>
      Boolean(other) && (isPerson ? orgs.value.every((org) => org.state !== other) : other === state)

    if (!isChosen(reply.value.success?.state)) {
      const earlier = store.getCachedSignIns().findLast((cached) => isChosen(cached.state))
      const resumed = earlier && (await fetchOperation(token, earlier))
      if (!isHere()) return
      if (!earlier || !resumed || resumed.error || resumed.success?.state !== earlier.state)
        return isPerson ? relogin() : driver.authorizeGosuslugi({ esiaUrl, state, isForOrganisation: true })
      store.saveCodeState(token, (signIn = earlier))
      reply.value = resumed
    }
    isPhysical.value = isPerson
    await apply()
  }

  async function confirm() {
    // Somebody else may have signed in or confirmed meanwhile: in another tab, or by the public link.
    const newest = await fetchOperation(token, signIn).catch(() => reply.value)
    if (!isHere()) return
    if (operation.isOver(newest)) return end.foundOver(newest)
    if (newest.error?.code !== 'RATE_LIMITED' && operation.signatoryOf(newest) !== operation.signatoryOf(reply.value)) {
      showNotification({ type: 'warning', message: t('Данные из Госуслуг изменились. Проверьте их ещё раз') })
      return take(newest)
    }
    await driver.confirm()
    await end.confirmed(reply.value)
  }

  function writeToSupport() {
    const isMismatch = screen.value === 'NOT_MATCHED' || screen.value === 'NO_PROFILE'
    const text = (isMismatch && options.notMatchedTicketText) || undefined
    const subject = isMismatch
      ? t('Подтверждение через Госуслуги: данные не совпали')
      : t('Подтверждение через Госуслуги: данные не получены')
    const about = { isPhysical: isPhysical.value, org: selectedOrg.value }
    return router.push(supportLink({ subject, text, about, token, signIn }))
  }

  return reactive({
    flow,
    token,
    screen,
    isLoading,
    isBusy,
    isAuthorizing: computed(() => action.value === 'authorize'),
    isConfirming: computed(() => action.value === 'confirm'),
    isRetrying: driver.isRetrying,
    isPhysical,
    esiaUrl: computed(() => portalAddress(reply.value.success?.esia_url)),
    info,
    adminName: computed(() => info.value?.user_info?.fio ?? info.value?.org_info?.name ?? ''),
    domains: computed(() => operation.domainsOf(reply.value)),
    renewDomains: computed(() => operation.renewDomainsOf(reply.value)),
    orgs,
    selectedOrg,
    identities,
    authorize: () => run('authorize', authorize),
    selectIdentity: (identity: operation.Identity) => run('select', () => selectIdentity(identity)),
    chooseAnother,
    confirm: () => run('confirm', confirm),
    retry: async () => (isBusy.value ? undefined : relogin()),
    writeToSupport,
  })
}

import { computed, nextTick, onMounted, onScopeDispose, ref } from 'vue'
import { ifSoon, slowLine } from '@/core/async/ifSoon'
import { GlobalErrorHandler } from '@/core/errors/errorHandler'
import { t } from '@/core/text/i18n'
import type { FieldSpecification, RegistrarPerson, Zone } from '@/service-definitions/domainRegistrar.v1'
import { useSettingsInfoStore } from '@/settings'
import { MetricsCounters } from '@/shell/statistics/metrics'
import { useDialog } from '@/uikit/dialogs/useDialog'
import { showNotification } from '@/uikit/feedback/notifications'
import { useForm } from '@/uikit/fields/useForm'
import { isNationalZone } from '../../domainRules'
import { useDomainStore } from '../../domainStore'
import { sourcesOf } from '../../persons/fields/personFields'
import { getPersonFieldValue } from '../../persons/personForm'
import { RegistrantRefusal, savePerson, validatePerson } from './personRequests'
import {
  fieldSetOf,
  isCorrected,
  isDoubtful,
  kindOfCustomer,
  kindOfPerson,
  mayPassUnseen,
  NEW_PERSON,
  savedPersonRequest,
  staysOfHisKind,
  toPersonType,
  typedPersonRequest,
} from '../../persons/registrant'
import { usePersonDraft, type UnfinishedPerson } from './usePersonDraft'
import { usePhoneConfirmation } from './usePhoneConfirmation'

export interface PersonStepInputs {
  currentZone: Zone
  requiredFieldsPerson: FieldSpecification[]
  requiredFieldsLegal: FieldSpecification[]
  isNormalizedFields: boolean
  /** Data that the customer had typed before he went back. The form opens with them. */
  unfinished?: UnfinishedPerson
}

/** From the saved persons or the form to a person whom the registrar has taken. */
export function usePersonStep(inputs: PersonStepInputs, handOn: (person: RegistrarPerson) => void) {
  const store = useDomainStore()
  const infoStore = useSettingsInfoStore()
  const dialog = useDialog()
  const confirmPhone = usePhoneConfirmation(dialog)

  const zone = inputs.currentZone.name
  const isNormalized = inputs.isNormalizedFields
  const needsConfirmedPhone = isNationalZone(zone)
  const specifications = { PERSON: inputs.requiredFieldsPerson, LEGAL: inputs.requiredFieldsLegal }
  const person = usePersonDraft(zone, isNormalized, specifications, inputs.unfinished)
  const specification = computed(() => specifications[toPersonType(person.kind)])

  /** Whoever has gone back wants nothing saved and no code sent. */
  let isLeft = false
  onScopeDispose(() => (isLeft = true))

  /** Each message goes under its field, or under the one that this is made from; else into a toast. */
  function showRefusal(error: unknown) {
    if (!(error instanceof RegistrantRefusal)) throw error
    if (isLeft) return
    const general = t('Что-то пошло не так. Пожалуйста, обратитесь в техническую поддержку.')
    const homeless = new Set<string>()
    for (const { field_name, message, hidden } of error.fieldErrors) {
      const text = message || general
      const isShown = [field_name, ...sourcesOf(field_name)].some((name) => form.refuse(name, text))
      if (!isShown && !hidden) homeless.add(text)
    }
    if (error.fieldErrors.every(({ hidden }) => hidden)) {
      homeless.add(general)
      MetricsCounters.writeGoal('register:click-person-continue-button-error')
    }
    for (const message of homeless) showNotification({ type: 'error', message })
  }

  /** What is saved is what stood in the form at the press: no other number than the confirmed one. */
  async function sendTyped() {
    MetricsCounters.writeGoal('register:click-person-continue-button')
    if (person.draft!.id !== NEW_PERSON) {
      await store.loadPersons() // another device may have corrected him since
      await nextTick()
    }
    const { draft, kind } = person
    const saved = person.ofType.find(({ id }) => id === draft!.id)
    const request = typedPersonRequest(draft!, specification.value, kind)
    const isHe = saved && staysOfHisKind(saved, specification.value, kind) && isCorrected(saved, request, isNormalized)
    if (!isHe) request.id = NEW_PERSON
    await validatePerson(request)
    const phone = getPersonFieldValue(request, fieldSetOf(request.type, isNormalized).SECURITY_VOICE)
    if (isLeft || (needsConfirmedPhone && !(await confirmPhone(phone))) || isLeft) return
    const taken = await savePerson(request)
    person.markSaved(taken)
    handOn(taken)
  }
  const form = useForm(() => sendTyped().catch(showRefusal))

  /** Where the phone has to be confirmed, this only finds out early what the registrar objects to. */
  async function sendSaved(candidate: RegistrarPerson) {
    MetricsCounters.writeGoal('register:click-person-continue-button')
    const request = savedPersonRequest(candidate, specification.value, isNormalized)
    await validatePerson(request)
    if (!isLeft && !needsConfirmedPhone) handOn(await savePerson(request, { isUnchanged: true }))
  }

  async function open() {
    store.loadPersonControls().catch(GlobalErrorHandler.handleIfThrowable)
    await store.loadPersons().catch(GlobalErrorHandler.handleIfThrowable)
    const candidate = person.offered.at(-1)
    if (!candidate) {
      const info = (await ifSoon(infoStore.loadOrganizationInfo(), slowLine)) ?? undefined // he can type it all
      return person.start(kindOfCustomer(info), info)
    }
    person.start(kindOfPerson(candidate))
    if (isLeft || inputs.unfinished || isDoubtful(candidate, specification.value, isNormalized)) return
    if (mayPassUnseen(candidate, zone, isNormalized)) await sendSaved(candidate)
  }

  const isOpening = ref(true)
  onMounted(async () => {
    try {
      await open().finally(() => (isOpening.value = false))
    } catch (error) {
      await nextTick() // a field takes the focus only once it is shown
      showRefusal(error)
    }
  })

  // The normalized form can be filled in while the company is looked up.
  const isBusy = computed(() => isOpening.value || (person.isLookingUp && !isNormalized))
  return { person, specification, form, dialog, isBusy }
}

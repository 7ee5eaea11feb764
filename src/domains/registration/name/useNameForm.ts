/*
 * Takes a typed domain name through the local rules and the registrar's answers, and hands a
 * checked copy to the next step. A press of the button and a name set from outside both go through
 * `apply`, which settles the shared `domain` before it is judged. Local faults come before
 * requests, and the name before its gift, so a refusal ends the run early. The name may change
 * during the awaits, so the run works on a copy and compares it with `domain` at the end.
 */
import { nextTick, reactive, ref, watch } from 'vue'
import { useCustomerStore } from '@/session/customer'
import { MetricsCounters } from '@/shell/statistics/metrics'
import { useForm } from '@/uikit/fields/useForm'
import { toShownName } from '../../domainRules'
import { useDomainStore } from '../../domainStore'
import { activeGift, reachStep, type CheckedName } from '../registerDomain'
import { findGiftObstacle, findNameObstacle, loadAvailability, loadRequiredFields } from './availability'
import { findGiftFault, findNameFault } from './nameRules'
import { useAppliedName } from './useAppliedName'

/** The first step: `next` gets a name that may be registered. */
export function useNameForm(next: (checked: CheckedName) => void) {
  const { customer } = useCustomerStore()
  const store = useDomainStore()
  const { domain, isChecking, apply } = useAppliedName()
  const text = ref('')
  const isGiftEdited = ref(false)
  // The reset runs inside the change itself. A deferred one could come after `refuseGift` has
  // raised the flag and lower it again.
  watch(
    () => domain.fqdn,
    () => (isGiftEdited.value = false),
    { flush: 'sync' },
  )

  const refuseName = (message: string) => void form.refuse('name', message)
  async function refuseGift(message: string) {
    isGiftEdited.value = true
    // The raised flag has to be rendered first, so that the refusal meets the gift already open
    // for editing.
    await nextTick()
    form.refuse('gift', message)
  }

  async function send() {
    MetricsCounters.writeGoal('register:click-input-continue-button')
    reachStep('cp_domains_register_continue')
    await store.registerZoneList.ensure()
    // A press while the premium check runs is not lost: it waits for the answer.
    await apply(text.value)
    if (domain.premiumCheck?.premium) return

    // The spread is shallow, so the gift gets a copy of its own; otherwise later edits in the form
    // would reach the checked name.
    const checked = {
      ...domain,
      zone: domain.zone!,
      giftDomain: domain.giftDomain && reactive({ ...domain.giftDomain }),
    }
    const { fqdn, zone, period } = checked
    const gift = activeGift(checked)
    const nameFault = findNameFault(fqdn, zone)
    if (nameFault) return refuseName(nameFault)
    const giftFault = gift && findGiftFault(gift)
    if (giftFault) return refuseGift(giftFault)

    const availability = await loadAvailability(fqdn, period)
    const nameObstacle = findNameObstacle(availability, zone.name)
    if (nameObstacle) return refuseName(nameObstacle)
    // The gift is asked about with a period of 1, whatever period the name itself has.
    const giftObstacle = gift && findGiftObstacle(await loadAvailability(gift, 1))
    if (giftObstacle) return refuseGift(giftObstacle)

    const [fields] = await Promise.all([loadRequiredFields(fqdn), store.loadPersons()])
    if (domain.fqdn !== fqdn) return // a link has brought another name meanwhile
    checked.bonus = customer.haveBonusInTld(toShownName(zone.name), period)
    checked.isDelegationRequired = Boolean(availability.is_delegation_required)
    next({ registerDomain: checked, ...fields })
  }
  const form = useForm(send)

  /** In either spelling: some links carry the name in ASCII, which a Cyrillic zone's rules refuse. */
  function setText(fqdn: string) {
    text.value = toShownName(fqdn)
    form.reset()
    return apply(text.value)
  }

  return { form, text, domain, isChecking, isGiftEdited, setText, applyText: () => apply(text.value) }
}

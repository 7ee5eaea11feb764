import { reactive, ref } from 'vue'
import { latest } from '@/core/async/latest'
import { GlobalErrorHandler } from '@/core/errors/errorHandler'
import { spareOptions } from '@/core/transport/requestPresets'
import { useCustomerStore } from '@/session/customer'
import { readHost } from '@/uikit/fields/typed'
import { toDomainKey, toShownName } from '../../domainRules'
import { useDomainStore } from '../../domainStore'
import { loadPremiumInfo } from '../../transfer/transferOrders'
import { giftTerms, splitFqdn, type RegisterDomain } from '../registerDomain'
import { isValidLabel, periodsOf } from './nameRules'
import { findZone } from './suggestions'

/** Pasted addresses and either spelling are taken: "https://www.shop.ru/" is "shop.ru". */
export const readName = (typed: string) => toShownName(readHost(typed)).replace(/^www\.(?=.+\.)/, '')

/** The name that the customer has finished typing, with its zone, its gift and the registry's word on its price. */
export function useAppliedName() {
  const store = useDomainStore()
  const domain = reactive<RegisterDomain>({
    fqdn: '',
    zone: null,
    giftDomain: useCustomerStore().customer.isMemberGiftStorePromo() ? { fqdn: '', refused: false } : null,
    period: 1,
    bonus: false,
    isDelegationRequired: false,
    premiumCheck: { premium: false },
  })
  const isChecking = ref(false)
  const checks = latest()
  let lastCheck = Promise.resolve()

  /** A failed check stops nothing: the price is then approximate. */
  async function checkPremium() {
    const isNewest = checks.begin()
    isChecking.value = true
    const found = await loadPremiumInfo(toDomainKey(domain.fqdn), spareOptions()).catch((error: unknown) => {
      if (GlobalErrorHandler.isThrowable(error)) GlobalErrorHandler.handleError(error)
      return null
    })
    if (!isNewest()) return
    domain.premiumCheck = found
    isChecking.value = false
  }

  /** Ends with the premium check; the same name is not checked twice. */
  function apply(text: string) {
    const fqdn = readName(text)
    const { name, zone: zonePart } = splitFqdn(fqdn)
    const zone = findZone(store.registerZones, zonePart) ?? null
    if (fqdn === domain.fqdn && zone?.name === domain.zone?.name) {
      domain.zone = zone // its prices may be newer
      return lastCheck
    }

    Object.assign(domain, { fqdn, zone, premiumCheck: { premium: false } })
    const periods = periodsOf(zone)
    if (!periods.includes(domain.period)) domain.period = periods[0]!
    const earnsGift = name && zonePart === giftTerms.sourceZone
    domain.giftDomain &&= { fqdn: earnsGift ? `${name}.${giftTerms.targetZone}` : '', refused: false }

    checks.drop()
    isChecking.value = false
    return (lastCheck = zone && isValidLabel(name) ? checkPremium() : Promise.resolve())
  }

  return { domain, isChecking, apply }
}

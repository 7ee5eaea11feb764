import { computed, ref, watch } from 'vue'
import { useOrder } from '@/billing'
import { DoubtError } from '@/core/changes/outcome'
import { isRefusal } from '@/core/errors/refusals'
import { isFeatureEnabled } from '@/core/features'
import { t } from '@/core/text/i18n'
import type { RegisterRequest } from '@/service-definitions/domainRegistrar.v1'
import { useCustomerStore } from '@/session/customer'
import { GoalTracker, MetricsCounters } from '@/shell/statistics/metrics'
import { showNotification } from '@/uikit/feedback/notifications'
import { zoneOf } from '../../domainRules'
import { useDomainStore } from '../../domainStore'
import { isRuOrRf } from '../prices'
import { activeGift, reachStep, totalPrice, type RegisterDomain } from '../registerDomain'
import { useRegistration } from './registerOrder'

function zoneGoal(zone: string) {
  if (isRuOrRf(zone)) return 'cp_domains_register_zone-ru-rf'
  return zone === 'su' ? 'cp_domains_register_zone-su' : 'cp_domains_register_zone-international'
}

function reportFailure(error: unknown): never {
  MetricsCounters.writeGoal('domain_register_error')
  if (isRefusal(error)) {
    MetricsCounters.writeGoal('domain_register_error:(register_error)')
    reachStep('cp_domains_register_pay')
  }
  throw error
}

interface Steps {
  /** Judges what the customer has typed. */
  check?: () => Promise<boolean>
  request: () => RegisterRequest
  /** Is told whether the customer's record could be read anew. */
  done: (isCustomerKnown: boolean) => void
  /** In place of `done`, for an order that waits for the state's portal. */
  confirm: (token: string) => void
}

export function useRegisterOrder(domain: RegisterDomain, { check, request, done, confirm }: Steps) {
  const { customer, reloadCustomer } = useCustomerStore()
  const hasBonus = () => customer.haveBonusInTld(zoneOf(domain.fqdn), domain.period)
  const isBonus = ref(domain.bonus)
  // A bonus that is earned while the form is open is used for this domain, so the price becomes 0.
  watch(hasBonus, (isThere) => isThere && (isBonus.value = true), { immediate: true })
  const register = useRegistration()
  const { findRegisterZone, registerZoneList } = useDomainStore()
  /** The first step's record of the zone may be hours old. */
  const price = computed(() => totalPrice({ ...domain, zone: findRegisterZone(domain.zone?.name ?? '') ?? null }))

  /**
   * The order doesn't say how it is paid: had another tab spent the bonus, "free" would cost money. Nor does its reply tell
   * of the gift, which comes only while the promotion lasts.
   */
  async function areTermsStillTrue() {
    const gift = activeGift(domain)
    if (!isBonus.value && !gift) return true
    await reloadCustomer()
    const isBonusSpent = isBonus.value && !hasBonus()
    if (isBonusSpent) {
      isBonus.value = false
      showNotification({
        type: 'warning',
        message: t('Бонусный домен уже использован. Проверьте цену и повторите заказ'),
      })
    }
    const isGiftGone = gift && !customer.isMemberGiftStorePromo()
    if (isGiftGone) {
      domain.giftDomain!.refused = true
      showNotification({
        type: 'warning',
        message: t('Акция завершена, домена {0} в подарок не будет. Проверьте заказ и повторите его', [gift]),
      })
    }
    return !isBonusSpent && !isGiftGone
  }

  /** The last order may have been made, with the bonus: it is looked for before anything else. */
  let isUnanswered = false

  function reportSuccess() {
    MetricsCounters.writeGoal('domain_register_success')
    reachStep('cp_domains_register_success')
    GoalTracker.reachGoal(zoneGoal(zoneOf(domain.fqdn)), { price: isBonus.value ? 0 : price.value })
    for (const name of [domain.fqdn, activeGift(domain)].filter(Boolean))
      showNotification({ type: 'success', message: t('Заявка на регистрацию домена {0} успешно добавлена', [name]) })
  }

  const order = useOrder({
    async before() {
      MetricsCounters.writeGoal('register:click-register-domain-button')
      return (!check || (await check())) && (isUnanswered || areTermsStillTrue())
    },
    request,
    price: () => (isBonus.value ? 0 : price.value),
    toPay: () => ({ neededBalance: price.value }),
    reloadPrice: async () => isBonus.value || registerZoneList.ensureFresh(),
    paid: () => reachStep('cp_domains_register_pay_complete'),
    // Nothing is left to `accepted`: the step must also close while its tab waits in the background.
    async send(request) {
      const token = await register(request).catch((error: unknown) => {
        isUnanswered = error instanceof DoubtError
        return reportFailure(error)
      })
      if (token && isFeatureEnabled('esia')) return confirm(token)
      reportSuccess()
      try {
        await reloadCustomer()
        done(true)
      } catch {
        console.error("Couldn't update customer")
        done(false)
      }
    },
  })

  return { order, isBonus, price }
}

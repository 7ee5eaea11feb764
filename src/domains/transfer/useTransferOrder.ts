import { computed, reactive, ref, shallowRef } from 'vue'
import { useOrder } from '@/billing'
import { ifSoon, slowLine } from '@/core/async/ifSoon'
import { AppError } from '@/core/errors/errors'
import { isRefusal } from '@/core/errors/refusals'
import { t } from '@/core/text/i18n'
import { PayType, type PayTypeRecord, type ReceiveOrder } from '@/service-definitions/domainRegistrar.v1'
import { MetricsCounters } from '@/shell/statistics/metrics'
import type { Price } from '@/uikit/text/prices'
import { isNationalZone, zoneOf } from '../domainRules'
import { useDomainStore } from '../domainStore'
import { confirmsThroughEsia } from '../esia/flows'
import { buildReceiveOrderPersonPayload, type TransferForm } from '../persons/payloads'
import { createReceiveOrder, fillReceiveOrder } from './transferOrders'

interface Transfer {
  fqdn: string
  price: () => Price
  /** The registrar has offered it for nothing, or for a bonus. Only national domains are transferred so. */
  hasBonus: () => boolean
  reloadPrice: () => Promise<unknown>
  /** Absent until that step is shown. */
  administrator: () => TransferForm | undefined
  accepted: (order: ReceiveOrder) => void
}

/** Two presses: the first has the auth code checked by making an order, the second fills that order. Either may need money. */
export function useTransferOrder(transfer: Transfer) {
  const store = useDomainStore()
  const isNational = isNationalZone(zoneOf(transfer.fqdn))
  /** The administrator confirms by a letter who he is, and nothing is typed here. */
  const isEsiaTransfer = confirmsThroughEsia() && isNational

  const authCode = ref('')
  const isPrivatePerson = ref(true)
  const isAdministratorStep = ref(false)
  /**
   * The order of the first press. It is used again unless the auth code or the way of payment has changed, or the code was
   * refused.
   */
  const made = shallowRef<{ order: ReceiveOrder; authCode: string; payType: PayTypeRecord['value'] }>()
  /** Only the refusal tells it: once the first press has made an order, the check knows of that alone. */
  const isBonusSpent = ref(false)
  /** What the customer reads, and how the order is paid. */
  const isFree = computed(() => isNational && !isBonusSpent.value && transfer.hasBonus())

  const request = () => ({
    auth_code: authCode.value.trim(), // copied from a letter
    pay_type: { value: isFree.value ? PayType.BONUS : PayType.BALANCE },
    isPrivate: isPrivatePerson.value,
  })
  type Request = ReturnType<typeof request>

  async function fill(order: ReceiveOrder, { isPrivate }: Request, administrator?: TransferForm) {
    try {
      await fillReceiveOrder(
        order,
        administrator
          ? buildReceiveOrderPersonPayload(order.id, isPrivate, administrator, isNational)
          : { order_id: order.id, private_person: isPrivate, simplify: false },
      )
    } catch (error) {
      MetricsCounters.writeGoal('transfer:transfer-error')
      if (isRefusal(error, 'INVALID_AUTH_CODE')) made.value = undefined
      throw error
    }
  }

  /** Gives the order once it is filled. */
  async function send(sent: Request) {
    const { auth_code, pay_type } = sent
    const administrator = transfer.administrator() // as shown now: a payment may lie between
    if (made.value?.authCode !== auth_code || made.value.payType !== pay_type.value) {
      const order = await createReceiveOrder({ fqdn: transfer.fqdn, auth_code, pay_type })
      made.value = { order, authCode: auth_code, payType: pay_type.value }
    }
    const { order } = made.value
    if (administrator || isEsiaTransfer) return fill(order, sent, administrator).then(() => order)

    await ifSoon(store.loadPersons(), slowLine) // without them the administrator is typed
    if (isNational) MetricsCounters.writeGoal('transfer:authcode-valid')
    isAdministratorStep.value = true
    return undefined
  }

  /** No payment brings back a bonus that was spent meanwhile. The customer sees the price, and decides anew. */
  function explainSpentBonus(error: unknown, { pay_type }: Request): never {
    if (!isRefusal(error, 'INSUFFICIENT_FUNDS') || pay_type.value !== PayType.BONUS) throw error
    isBonusSpent.value = true
    throw new AppError(t('Бонусный домен уже использован. Проверьте цену и повторите заказ'))
  }

  const order = useOrder({
    request,
    price: () => (isFree.value ? 0 : transfer.price()),
    reloadPrice: transfer.reloadPrice,
    send: (sent) => send(sent).catch((error: unknown) => explainSpentBonus(error, sent)),
    accepted(filled): void {
      if (!filled) return order.reset()
      transfer.accepted(filled)
    },
  })

  return reactive({
    isNational,
    isFree,
    isEsiaTransfer,
    authCode,
    isAuthCodeLocked: computed(() => isNational && isAdministratorStep.value && Boolean(made.value)),
    isPrivatePerson,
    isAdministratorStep,
    isLocked: computed(() => order.isLocked),
    place: order.place,
  })
}

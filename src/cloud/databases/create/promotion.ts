/** A MySQL service for one rouble, into which the databases of the customer's hosting are moved. */
import { attempt, outcomeOf } from '@/core/changes/outcome'
import { t } from '@/core/text/i18n'
import { createServiceClient } from '@/core/transport/clients'
import { freshReadOptions } from '@/core/transport/requestPresets'
import { Cloud1Ruble2022ServiceHttpClient, type HostingDatabase } from '@/service-definitions/promo.v1'
import { useCustomerStore } from '@/session/customer'
import { showNotification } from '@/uikit/feedback/notifications'
import { toNumber } from '../model/engines'

export interface Promotion {
  /** Absent when they could not be read. */
  databases?: HostingDatabase[]
}

const promotionState = () => useCustomerStore().customer.getUserNotice().cloud1Ruble2022Promo

/** Only the promotion's first service takes the hosting's databases. */
export const isFirstOfPromotion = () => promotionState() === 'activeFirst'

/** It can end while the order's page is open. */
export const isPromotionOn = () =>
  useCustomerStore().customer.cloud1RublePromoIsAvailable() && promotionState() !== null

/** The promotion; nothing for a customer who doesn't take part. A failure is told, and the page goes on without. */
export async function loadCloud1RublePromotion(activate: boolean) {
  const customerStore = useCustomerStore()
  if (!customerStore.customer.cloud1RublePromoIsAvailable()) return
  const client = createServiceClient(Cloud1Ruble2022ServiceHttpClient)
  let promotion: Promotion | undefined
  try {
    if (activate && promotionState() === null) {
      const isStarted = () => customerStore.reloadCustomer(true).then(isPromotionOn)
      await attempt(() => client.init({}).then(isStarted), { done: isStarted })
    }
    if (!isPromotionOn()) return
    promotion = {}
    promotion.databases = (await client.getInfo({}, freshReadOptions())).database ?? []
  } catch (error) {
    if (outcomeOf(error) === 'left') throw error
    const message = t('Что-то пошло не так. Попробуйте повторить позже или обратитесь в техническую поддержку.')
    showNotification({ type: 'error', message })
  }
  return promotion
}

/** Takes databases from the list's end until the largest disk, in megabytes, is full. */
export function planTransfer(databases: HostingDatabase[], largestDisk: number) {
  const plan = { names: [] as string[], neededDisk: 0 }
  for (const { name = '', size } of [...databases].reverse()) {
    const needed = plan.neededDisk + toNumber(size) / 2 ** 20
    if (needed > largestDisk) break
    plan.names.push(name)
    plan.neededDisk = needed
  }
  return plan
}

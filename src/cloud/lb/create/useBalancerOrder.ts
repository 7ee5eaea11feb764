import { onScopeDispose } from 'vue'
import { useRouter } from 'vue-router'
import { balancerListPath, balancerPath, reachCloudGoal, useCloudOrder } from '@/cloud/console'
import { useGlobalEvents } from '@/core/async/buses'
import { ifSoon } from '@/core/async/ifSoon'
import { createOnce } from '@/core/changes/createOnce'
import { accept, isRefusal } from '@/core/errors/refusals'
import { t } from '@/core/text/i18n'
import { freshReadOptions } from '@/core/transport/requestPresets'
import type { CreateBalancerRequest } from '@/service-definitions/lb.v1'
import type { Form } from '@/uikit/fields/useForm'
import { addPrices, priceIn } from '@/uikit/text/prices'
import { useLbStore } from '../lbStore'
import type { BalancerDraft } from './balancerDraft'
import type { BalancerAddress } from './useBalancerAddress'

export function useBalancerOrder(
  draft: BalancerDraft,
  form: Form,
  address: BalancerAddress,
  loadPrice: () => Promise<unknown>,
) {
  const store = useLbStore()
  const router = useRouter()

  let isCreated = false
  reachCloudGoal('lb-create-screen-open')
  onScopeDispose(() => isCreated || reachCloudGoal('lb-create-back-click'))

  const create = createOnce({
    order: () => 'balancer',
    failure: t('Не удалось создать балансировщик. Попробуйте ещё раз или обратитесь в техническую поддержку.'),
    create: (request: CreateBalancerRequest) => accept(store.api.balancer.createBalancer(request), 'balancer'),
    find: async ({ name }) => (await store.getBalancerList(freshReadOptions())).filter((own) => own.name === name),
  })

  async function send(request: BalancerDraft) {
    try {
      const balancer = await create(request)
      useGlobalEvents().emit('lb.create', { id: balancer.id ?? '' })
      return balancer
    } catch (error) {
      if (isRefusal(error, 'IP_NOT_AVAILABLE') || isRefusal(error, 'SUBNET_EXHAUSTED')) void address.renew()
      if (isRefusal(error, 'TARGET_NOT_AVAILABLE')) void store.targets.refresh() // the form marks which
      if (isRefusal(error, 'LIMIT_REACHED'))
        for (const known of [store.limits, store.balancerList]) void known.refresh()
      throw error
    }
  }

  return useCloudOrder({
    before: () => ifSoon(address.checkTaken()).then(form.check),
    freeDaysAlert: () => t('Чтобы создать балансировщик, необходимо <b>подтвердить отмену бесплатного периода</b>'),
    request: () => ({ ...draft, name: draft.name.trim(), description: draft.description?.trim() || undefined }),
    price() {
      const { item } = store.price.data
      return {
        day: item && addPrices(item.map((line) => priceIn(line, 'price_day'))),
        month: priceIn(item && store.price.data, 'total_month'),
      }
    },
    toPay: () => ({ neededBalance: store.price.data.total_month }),
    reloadPrice: loadPrice,
    send,
    success: () => t('Запущено создание балансировщика'),
    accepted(balancer) {
      isCreated = true
      const hasTargets = draft.target_group.some(({ target }) => target?.length)
      reachCloudGoal('lb-create-submit-success')
      reachCloudGoal(hasTargets ? 'lb-create-submit-success-with-resources' : 'lb-create-submit-success-empty-group')
      // In this page's place: the balancer's way back must not lead to the order.
      return router.replace(balancer.id ? balancerPath(balancer) : balancerListPath)
    },
  })
}

import { createServiceClient } from '@/core/transport/clients'
import { AjaxJClientRequestError } from '@/core/errors/errors'
import { RefusalError, type RefusalTable } from '@/core/errors/refusals'
import { loadTexts, t } from '@/core/text/i18n'
import {
  CommitPlanErrorCode,
  LegacyServicesClient,
  type PlanOptionsChange,
} from '@/service-definitions/services.legacy'
import { useCustomerStore } from '@/session/customer'
import { defineTopicStore } from '@/session/topicStore'
import { texts } from './texts'

const commitPlanErrorTexts = (): RefusalTable<number> => ({
  [CommitPlanErrorCode.STARTED]: t('Изменение тарифа уже выполняется. Дождитесь его окончания.'),
  [CommitPlanErrorCode.PLANNED]: t('Изменение тарифа уже запланировано.'),
  [CommitPlanErrorCode.CHANGE_IS_NOT_ALLOWED]: t('Изменить опции вашего тарифа нельзя.'),
  [CommitPlanErrorCode.PLAN_IS_NOT_ALLOWED]: t('Этот тариф для вас недоступен.'),
  [CommitPlanErrorCode.NEED_SUPPORT]: t('Чтобы изменить тариф, обратитесь в техническую поддержку.'),
  [CommitPlanErrorCode.PERSONAL_PLAN]: t(
    'У вас персональный тариф. Чтобы его изменить, обратитесь в техническую поддержку.',
  ),
  [CommitPlanErrorCode.INSUFFICIENT_FUNDS]: t('На балансе недостаточно средств. Пополните баланс и повторите.'),
})

/** The account's plan and its options. */
export const useServicesStore = defineTopicStore('services', (topic) => {
  const service = createServiceClient(LegacyServicesClient)
  const customerStore = useCustomerStore()
  void loadTexts(texts) // other sections use this store too

  return {
    loadCurrentServices: () => topic.unlessLeft(service.getCurrentInfo({ showTimeline: false })),

    /** What a change would cost; null when the back end has no answer. */
    async calculatePlanOptions(params: { plan_id: number; showTimeline?: unknown; options?: PlanOptionsChange }) {
      const reply = await topic.unlessLeft(
        service.calculatePlanOptions({ ...params, showTimeline: params.showTimeline ? 1 : 0 }),
      )
      return reply && Object.keys(reply).length ? reply : null
    },

    /** Orders a change, which costs money from now on: it is the `send` of a `useOrder`. */
    async commitPlan(planId: number, options?: PlanOptionsChange) {
      try {
        await topic.unlessLeft(service.commitPlan({ plan_id: planId, options }))
      } catch (error) {
        if (!(error instanceof AjaxJClientRequestError) || typeof error.code !== 'number') throw error
        throw new RefusalError(error.code, commitPlanErrorTexts())
      }
      await customerStore.reloadCustomer(true)
    },
  }
})

import { createServiceClient } from '@/core/transport/clients'
import { panelCode, RefusalError, type RefusalTable } from '@/core/errors/refusals'
import { loadTexts, t } from '@/core/text/i18n'
import {
  CancelSwitchErrorCode,
  CommitPlanErrorCode,
  LegacyServicesClient,
  type PlanOptionsChange,
  type PlanRequest,
} from '@/service-definitions/services.legacy'
import type { RequestOptions } from '@/service-definitions/request'
import { useCustomerStore } from '@/session/customer'
import { defineTopicStore } from '@/session/topicStore'
import { texts } from './texts'

const commitPlanRefusals = (): RefusalTable<number> => ({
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

const cancelSwitchRefusals = (): RefusalTable<number> => ({
  [CancelSwitchErrorCode.ALREADY_PROCESSING]: t('Перенос уже выполняется. Отменить его нельзя'),
  [CancelSwitchErrorCode.ALREADY_SCHEDULED]: t('Переход уже запланирован'),
  [CancelSwitchErrorCode.CANNOT_CANCEL]: t('Отменить запланированный переход не удалось'),
  [CancelSwitchErrorCode.NOT_BILLING_MASTER]: t('Отменить переход можно только с основного аккаунта'),
  [CancelSwitchErrorCode.INVALID_TARGET_TYPE]: t('Отмена перехода для этого тарифа недоступна'),
  [CancelSwitchErrorCode.MOVING_DISABLED]: t('Отменить переход сейчас нельзя. Обратитесь в службу поддержки'),
})

/** The account's plan and its options. */
export const useServicesStore = defineTopicStore('services', () => {
  const service = createServiceClient(LegacyServicesClient)
  const customerStore = useCustomerStore()
  void loadTexts(texts) // other sections use this store too

  return {
    loadCurrentServices: (options?: RequestOptions) => service.getCurrentInfo({ showTimeline: false }, options),

    /** What a change would cost; null when the back end has no answer. */
    async calculatePlanOptions(params: PlanRequest & { showTimeline?: unknown }) {
      const reply = await service.calculatePlanOptions({ ...params, showTimeline: params.showTimeline ? 1 : 0 })
      return reply && Object.keys(reply).length ? reply : null
    },

    /** Orders a change, which costs money from now on: it is the `send` of a `useOrder`. */
    async commitPlan(planId: number, options?: PlanOptionsChange) {
      const refusal = (code: number) =>
        Number.isNaN(code)
          ? undefined
          : Object.assign(new RefusalError(code, commitPlanRefusals()), { name: 'SubmitPlanError' })
      await service.commitPlan({ plan_id: planId, options }).catch(panelCode(refusal))
      await customerStore.reloadCustomer(true)
    },

    /** Takes back a change of plan that is scheduled for later. */
    async cancelSwitch() {
      await service.cancelSwitch({}).catch(panelCode(cancelSwitchRefusals()))
    },
  }
})

import { computed } from 'vue'
import { createOnce } from '@/core/changes/createOnce'
import type { Edit } from '@/core/changes/edits'
import { GlobalErrorHandler } from '@/core/errors/errorHandler'
import { AppError, isNotFound } from '@/core/errors/errors'
import { accept, ifNotFound, unlessRefused } from '@/core/errors/refusals'
import { t } from '@/core/text/i18n'
import { createServiceClient } from '@/core/transport/clients'
import type { RequestOptions } from '@/service-definitions/request'
import {
  AlertServiceHttpClient,
  PolicyServiceHttpClient,
  type AlertHistoryEntry,
  type AlertHistoryQuery,
  type AlertPolicy,
  type PolicyDraft,
} from '@/service-definitions/vpsAlert.v1'
import { defineTopicStore } from '@/session/topicStore'
import { getSplitAlertName } from './labels'
import { PolicyRefusal } from './refusals'
import { keyOfRule } from './rules'

export const draftOf = ({ name, alert = [], vps_uuid = [] }: AlertPolicy): PolicyDraft => ({ name, alert, vps_uuid })

/** The same for equal rule sets: a colleague's may have the same proposed name. */
const contentOf = ({ name, alert = [], vps_uuid = [] }: Omit<AlertPolicy, 'id'>) =>
  [name, ...[...alert, ...vps_uuid].map(keyOfRule).sort()].join()

/** Rule sets ("policies" to the back end) and the alerts that they have raised. */
export const useCloudMonitoringStore = defineTopicStore('cloud-monitoring', (topic) => {
  const service = createServiceClient(PolicyServiceHttpClient)
  const alerts = createServiceClient(AlertServiceHttpClient)

  const policies = topic.resource({
    empty: (): AlertPolicy[] => [],
    read: async (options) => (await service.getPolicyList({}, options)).policy ?? [],
    showsKnownFirst: true,
  })

  const sendOnce = createOnce({
    order: () => 'rule set',
    create: (draft: PolicyDraft) =>
      accept(
        service.createPolicy(draft),
        'policy',
        (error) => new PolicyRefusal(t('Не удалось создать набор правил, попробуйте позже'), error?.validation_errors),
      ),
    find: async (draft) => (await policies.readNewest()).filter((policy) => contentOf(policy) === contentOf(draft)),
  })
  const createPolicy = (draft: PolicyDraft) => policies.change(() => sendOnce(draft))

  /** The back end takes a rule set whole, so the edit goes into the newest one. */
  function updatePolicy(id: string, edit: Edit<PolicyDraft>) {
    const gone = () => new AppError(t('Набор правил не найден: возможно, он уже удален'))
    return policies.edit(
      async (newest) => {
        const policy = newest.find((known) => known.id === id)
        if (!policy) throw gone()
        const draft = edit(draftOf(policy))
        const request = service.updatePolicy({ id, ...draft }).catch((failure: unknown) => {
          throw isNotFound(failure) ? gone() : failure
        })
        const message = t('При изменении набора правил уведомлений произошла ошибка. Обратитесь в поддержку.')
        await unlessRefused(request, (error) => new PolicyRefusal(message, error?.validation_errors))
        return draft
      },
      {
        show: (list, draft) => list.map((known) => (known.id === id ? { id, ...draft } : known)),
        reload: true,
      },
    )
  }

  const deletePolicy = (id: string) =>
    policies.change(() => service.deletePolicy({ id }).catch(ifNotFound()), {
      show: (list) => list.filter((known) => known.id !== id),
      reload: true,
    })

  async function readAlertHistory(query: AlertHistoryQuery, options?: RequestOptions) {
    const { alert_history, count } = await alerts.getAlertHistoryList(query, options)
    return { entries: alert_history ?? [], count: Number(count ?? 0) }
  }

  const history = topic.resource({
    empty: () => ({ entries: [] as AlertHistoryEntry[], count: 0 }),
    read: (options, query: AlertHistoryQuery) => readAlertHistory(query, options),
    keepsDataBetweenKeys: true,
  })

  /** For screens that mention alerts beside other things: a failure gives no entries and is not told. */
  async function loadAlertHistory(onlyActive = false, query: AlertHistoryQuery = {}) {
    try {
      const { entries } = await history.load(onlyActive ? { ...query, scope: [{ only_active: {} }] } : query)
      return entries
    } catch (error) {
      GlobalErrorHandler.handleIfThrowable(error)
      return []
    }
  }

  return {
    policies,
    cloudServicePolicies: computed(() => policies.data),
    loadCloudServicePolicies: () => policies.load(),
    createPolicy,
    updatePolicy,
    deletePolicy,
    readAlertHistory,
    activeAlertHistory: computed(() => history.data.entries),
    activeAlertHistoryCount: computed(() => history.data.count),
    loadAlertHistory,
    getSplitAlertName,
  }
})

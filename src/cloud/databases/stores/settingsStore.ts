import { accept } from '@/core/errors/refusals'
import { t } from '@/core/text/i18n'
import type { ServiceConfiguration } from '@/service-definitions/cloud.v1'
import type { DatabaseEngine } from '@/service-definitions/cloudDatabase.v1'
import { defineTopicStore } from '@/session/topicStore'
import { createDatabaseConfigState, type DatabaseConfigState } from '../model/params'
import { clients, readDatabaseConfigurations } from './requests'

/** The sizes on offer, and the parameters of one service. */
export const useDatabaseSettingsStore = defineTopicStore('cloud-database-settings', (topic) => {
  const configurations = topic.resource({ empty: (): ServiceConfiguration[] => [], read: readDatabaseConfigurations })

  const params = topic.resource({
    empty: createDatabaseConfigState,
    read: async (options, { engine, service_id }: { engine: DatabaseEngine; service_id: string }) =>
      createDatabaseConfigState((await clients[engine]().getConfig({ service_id }, options)).config),
  })

  /** All of them are sent. Unless all are reset, those left alone keep what the back end has by now. */
  function saveParams({ param: before }: DatabaseConfigState, { param: wanted, isReset }: DatabaseConfigState) {
    return params.edit(
      async (newest, { engine, service_id }) => {
        const entries = Object.entries(wanted).map(([name, value]) => [
          name,
          isReset || value !== before[name] ? value : (newest.param[name] ?? value),
        ])
        // An earlier press may have saved them unheard. Each save restarts the service.
        if (entries.every(([name, value]) => newest.param[name] === value)) return newest
        const failure = t('Операция недоступна в данный момент')
        const advice = t('Сервис не принял параметры базы данных. Проверьте их значения')
        const refusals = { INVALID_CONFIG_PARAMS: { text: failure, advice } }
        const request = clients[engine]().setConfig({ service_id, param: Object.fromEntries(entries) })
        return accept(request, 'config', refusals, failure)
      },
      { show: (_, saved) => createDatabaseConfigState(saved) },
    )
  }

  return { configurations, params, saveParams }
})

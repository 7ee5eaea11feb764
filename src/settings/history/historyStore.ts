import { computed } from 'vue'
import { formatServerDate } from '@/core/text/dates'
import { t } from '@/core/text/i18n'
import { createServiceClient } from '@/core/transport/clients'
import {
  PanelActivityServiceHttpClient,
  SecurityServiceHttpClient,
  type ActivityEntry,
  type LoginAttempt,
} from '@/service-definitions/customerProtected.v1'
import { defineTopicStore } from '@/session/topicStore'
import { activityEntryText, activityPageTitle } from './activityTexts'

export interface ActivityLogEntry {
  id: string
  shownDate: string
  ip: string
  pageKey: string
  title: string
  text: string
}

export interface LoginLogEntry {
  /** As the back end writes it, for sorting. */
  date: string
  shownDate: string
  ipInfo: string
  result: string
  status: string
}

const show = (date: string) => formatServerDate(date, 'dd.MM.yyyy HH:mm')

function loginResultStatus(result: string) {
  if (result === 'OK') return t('Успешный вход')
  if (result === 'FAIL') return t('Неудачная попытка')
  return result === 'FAIL_IP_LIST' ? t('Вход с этого IP запрещён') : t('Результат неизвестен')
}

/** The two journals: what was done in the panel, and who tried to sign in. */
export const useSettingsHistoryStore = defineTopicStore('settingsHistory', (topic) => {
  const activityService = createServiceClient(PanelActivityServiceHttpClient)
  const securityService = createServiceClient(SecurityServiceHttpClient)

  const pages = topic.resource<string[]>({
    empty: () => [],
    read: async (options) => (await activityService.getActivityPages({}, options)).page_key ?? [],
  })
  const activity = topic.resource<ActivityEntry[], string[]>({
    empty: () => [],
    read: async (options, page_key) => (await activityService.getActivityLogs({ page_key }, options)).entry ?? [],
    keepsDataBetweenKeys: true,
  })
  const logins = topic.resource<LoginAttempt[]>({
    empty: () => [],
    read: async (options) => (await securityService.getLoginAttempts({}, options)).entry ?? [],
  })

  const pageNames = computed(() =>
    pages.data.map((key) => ({ key, value: activityPageTitle(key) })).sort((a, b) => a.value.localeCompare(b.value)),
  )
  const activityLogs = computed(() =>
    activity.data.map(({ id = '', date = '', ip = '', page_key: pageKey = '', type = '', vars }): ActivityLogEntry => ({
      id: String(id),
      shownDate: show(date),
      ip,
      pageKey,
      title: activityPageTitle(pageKey),
      text: activityEntryText(type, vars),
    })),
  )
  const loginLogs = computed(() =>
    logins.data.map(({ date = '', ip_info = '', result = '' }): LoginLogEntry => ({
      date,
      shownDate: show(date),
      ipInfo: ip_info,
      result,
      status: loginResultStatus(result),
    })),
  )

  return { pages, activity, logins, pageNames, activityLogs, loginLogs }
})

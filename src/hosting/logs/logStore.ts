import { computed, watch } from 'vue'
import { attempt } from '@/core/changes/outcome'
import { createNamedError } from '@/core/errors/errors'
import { accept, ifNotFound } from '@/core/errors/refusals'
import { formatDate } from '@/core/text/dates'
import { createServiceClient } from '@/core/transport/clients'
import { freshReadOptions } from '@/core/transport/requestPresets'
import { FtpLogServiceHttpClient, WebLogServiceHttpClient } from '@/service-definitions/logs.v1'
import { defineTopicStore } from '@/session/topicStore'
import { sleep } from '@/uikit/utilities'
import {
  toAwstatsState,
  toDomainOptions,
  toDomainSettings,
  toFtpLog,
  type FtpLog,
  type FtpLogRequest,
  type WebLogDomainOption,
  type WebLogDomainSettings,
} from './logModel'

const pollInterval = 5000
/** An ordered log takes a moment to appear in the list. */
const waitAfterOrder = 3000

/** The error of a reply without success: it bears the method's name. */
const named = (name: string) => () => createNamedError({ name })

export const useLogStore = defineTopicStore('log', (topic) => {
  const webLog = createServiceClient(WebLogServiceHttpClient)
  const ftpLog = createServiceClient(FtpLogServiceHttpClient)

  const domains = topic.resource({
    empty: (): WebLogDomainOption[] => [],
    read: async (options) => toDomainOptions((await webLog.getDomains({}, options)).domain ?? []),
  })
  /** The settings of the selected domain, which is the key. */
  const settings = topic.resource({
    empty: (): WebLogDomainSettings | undefined => undefined,
    read: async (options, domain: WebLogDomainOption | undefined) =>
      domain && toDomainSettings(await webLog.getDomainSettings({ domain_id: String(domain.id) }, options)),
  })

  /** `send` gives what has changed. */
  async function changeSettings(send: (domain_id: string) => Promise<Partial<WebLogDomainSettings>>) {
    const domain = settings.data
    if (!domain) throw createNamedError({ name: 'NoDomainSelected' })
    return settings.change(() => send(String(domain.id)), {
      show: (known, changed) => known && { ...known, ...changed },
    })
  }

  const setAccessLogStatus = (enabled: boolean) =>
    changeSettings(async (domain_id) => {
      const request = webLog.setAccessLogStatus({ domain_id, enabled })
      const state = await accept(request, 'success', named(WebLogServiceHttpClient.setAccessLogStatusCacheKey))
      const access_log = Boolean(state.enabled)
      // AWStats works on the access log.
      return enabled ? { access_log } : { access_log, awstat: toAwstatsState() }
    })

  const setPhpErrorLogStatus = (enabled: boolean) =>
    changeSettings(async (domain_id) => {
      const request = webLog.setPhpErrorLogStatus({ domain_id, enabled })
      const state = await accept(request, 'success', named(WebLogServiceHttpClient.setPhpErrorLogStatusCacheKey))
      return { php_error_log: Boolean(state.enabled) }
    })

  const installAwstats = (login: string, password: string) =>
    changeSettings(async (domain_id) => {
      const send = () =>
        accept(
          webLog.createAwstats({ domain_id, login, password }),
          'awstats',
          named(WebLogServiceHttpClient.createAwstatsCacheKey),
        )
      async function findInstalled() {
        const { awstats } = await webLog.getDomainSettings({ domain_id }, freshReadOptions())
        return awstats?.enabled && awstats.login === login && awstats.password === password && awstats
      }
      return { awstat: toAwstatsState(await attempt(send, { done: findInstalled })) }
    })

  const updateAwstats = () =>
    changeSettings(async (domain_id) => {
      const request = webLog.updateAwstats({ domain_id })
      const awstats = await accept(request, 'awstats', named(WebLogServiceHttpClient.updateAwstatsCacheKey))
      return { awstat: toAwstatsState(awstats) }
    })

  const removeAwstats = () =>
    changeSettings(async (domain_id) => {
      await webLog.deleteAwstats({ domain_id }).catch(ifNotFound())
      return { awstat: toAwstatsState() }
    })

  const ftpLogins = topic.resource({
    empty: (): string[] => [],
    read: async (options) =>
      ((await ftpLog.getAccounts({}, options)).ftp_account ?? []).map(({ login }) => login ?? ''),
  })
  const logs = topic.resource({
    empty: (): FtpLog[] => [],
    read: async (options) => ((await ftpLog.getLogs({}, options)).ftp_log ?? []).map(toFtpLog),
  })

  // Every new list, whoever has asked for it, decides whether another one follows.
  const polling = topic.polling({
    ask: () => logs.load(),
    interval: pollInterval,
    waitsFirst: true,
  })
  watch(
    () => logs.data,
    (list) => (list.every(({ status }) => status) ? polling.stop() : polling.start()),
  )

  const generateLog = ({ ftpLogin, ip, dateFrom, dateTo }: FtpLogRequest) => {
    const [date_from, date_to] = [dateFrom, dateTo].map((date) => formatDate(date, 'yyyy-MM-dd'))
    const request = { login: ftpLogin, ip, date_from, date_to }
    return logs.change(async () => {
      await accept(ftpLog.createLog(request), 'success', named(FtpLogServiceHttpClient.createLogCacheKey))
      await sleep(waitAfterOrder)
    })
  }

  const deleteLog = (id: number) =>
    logs.change(() => ftpLog.deleteLog({ log_id: String(id) }).catch(ifNotFound()), {
      show: (list) => list.filter((log) => log.id !== id),
      reload: true,
    })

  return {
    domains,
    settings,
    ftpLogins,
    logs,
    currentDomain: computed(() => settings.key),
    selectDomain: settings.ensure,
    readCurrentSettings: () => settings.load(settings.key),
    setAccessLogStatus,
    setPhpErrorLogStatus,
    installAwstats,
    updateAwstats,
    removeAwstats,
    generateLog,
    deleteLog,
  }
})

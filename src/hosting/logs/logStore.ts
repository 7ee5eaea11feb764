import { computed, watch } from 'vue'
import { createNamedError } from '@/core/errors/errors'
import { isMadeBy, unlessDone } from '@/core/errors/lostReply'
import { accept, ifNotFound } from '@/core/errors/refusals'
import { formatDate } from '@/core/text/dates'
import { createServiceClient } from '@/core/transport/clients'
import { serverNow } from '@/core/transport/serverClock'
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

/** What brings no success fails under the name of its method. */
const named = (name: string) => () => createNamedError({ name })

export const useLogStore = defineTopicStore('log', (topic) => {
  const webLog = createServiceClient(WebLogServiceHttpClient)
  const ftpLog = createServiceClient(FtpLogServiceHttpClient)

  const domains = topic.resource({
    empty: (): WebLogDomainOption[] => [],
    read: async (options) => toDomainOptions((await webLog.getDomains({}, options)).domain ?? []),
  })
  /** Of the selected domain, which is its key. */
  const settings = topic.resource({
    empty: (): WebLogDomainSettings | undefined => undefined,
    read: async (options, domain: WebLogDomainOption | undefined) =>
      domain && toDomainSettings(await webLog.getDomainSettings({ domain_id: String(domain.id) }, options)),
  })

  /** `send` gives what has changed; `isMade` tells it after a lost reply. */
  async function changeSettings(
    send: (domain_id: string) => Promise<Partial<WebLogDomainSettings>>,
    isMade: (now: WebLogDomainSettings) => boolean = () => false,
  ) {
    const domain = settings.data
    if (!domain) throw createNamedError({ name: 'NoDomainSelected' })
    return settings.change(() => send(String(domain.id)), {
      found: (now) => now && isMade(now) && now,
      show: (known, changed) => known && { ...known, ...changed },
    })
  }

  const setAccessLogStatus = (enabled: boolean) =>
    changeSettings(
      async (domain_id) => {
        const request = webLog.setAccessLogStatus({ domain_id, enabled })
        const state = await accept(request, 'success', named(WebLogServiceHttpClient.setAccessLogStatusCacheKey))
        const access_log = Boolean(state.enabled)
        // AWStats works on the access log.
        return enabled ? { access_log } : { access_log, awstat: toAwstatsState() }
      },
      ({ access_log }) => access_log === enabled,
    )

  const setPhpErrorLogStatus = (enabled: boolean) =>
    changeSettings(
      async (domain_id) => {
        const request = webLog.setPhpErrorLogStatus({ domain_id, enabled })
        const state = await accept(request, 'success', named(WebLogServiceHttpClient.setPhpErrorLogStatusCacheKey))
        return { php_error_log: Boolean(state.enabled) }
      },
      ({ php_error_log }) => php_error_log === enabled,
    )

  const installAwstats = (login: string, password: string) =>
    changeSettings(
      async (domain_id) => {
        const request = webLog.createAwstats({ domain_id, login, password })
        const awstats = await accept(request, 'awstats', named(WebLogServiceHttpClient.createAwstatsCacheKey))
        return { awstat: toAwstatsState(awstats) }
      },
      ({ awstat }) => awstat.status && awstat.login === login && awstat.password === password,
    )

  const updateAwstats = () =>
    changeSettings(async (domain_id) => {
      const request = webLog.updateAwstats({ domain_id })
      const awstats = await accept(request, 'awstats', named(WebLogServiceHttpClient.updateAwstatsCacheKey))
      return { awstat: toAwstatsState(awstats) }
    })

  const removeAwstats = () =>
    changeSettings(
      async (domain_id) => {
        await webLog.deleteAwstats({ domain_id })
        return { awstat: toAwstatsState() }
      },
      ({ awstat }) => !awstat.status,
    )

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
    const isNew = isMadeBy({ since: serverNow(), known: logs.data.map(({ id }) => id) })
    async function findOrdered() {
      await sleep(waitAfterOrder)
      return (await logs.readNewest()).some(({ id, date }) => isNew({ id, date_create: date }))
    }
    return logs.change(async () => {
      const request = { login: ftpLogin, ip, date_from, date_to }
      const order = accept(ftpLog.createLog(request), 'success', named(FtpLogServiceHttpClient.createLogCacheKey))
      await order.catch(unlessDone<unknown>(findOrdered))
      await sleep(waitAfterOrder)
    })
  }

  const deleteLog = (id: number) =>
    logs.change<unknown>(() => ftpLog.deleteLog({ log_id: String(id) }).catch(ifNotFound()), {
      found: (list) => list.every((log) => log.id !== id),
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

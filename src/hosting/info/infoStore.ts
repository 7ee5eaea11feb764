import { computed } from 'vue'
import { settings } from '@/config'
import { accept } from '@/core/errors/refusals'
import { t } from '@/core/text/i18n'
import { createServiceClient } from '@/core/transport/clients'
import { cacheableOptions, freshReadOptions, noInvalidateOptions } from '@/core/transport/requestPresets'
import { InfoServiceHttpClient } from '@/service-definitions/customer.v1'
import {
  LegacyInfoClient,
  type LegacyServerInfo,
  type LoadGraph,
  type LoadStatRecord,
} from '@/service-definitions/info.legacy'
import { defineTopicStore } from '@/session/topicStore'

export enum InfoLoadSource {
  Sites = 'sites',
  Db = 'db',
}
export enum InfoLoadMode {
  Detailed = 'detailed',
  Overall = 'overall',
}

const emailRefusals = () => ({
  FIELD_UPDATE_PROHIBITED: t('Email на аккаунте уже указан. Редактирование без кода подтверждения запрещено.'),
  INVALID_VALUE: { text: t('Недопустимое значение'), field: 'email' },
})

/** The older panel has several ways to say "nothing". */
const listOf = <Item>(reply: Item[] | undefined) => (Array.isArray(reply) ? reply : [])

/** The load statistics of the hosting account and the facts about its server. */
export const useInfoStore = defineTopicStore('info', (topic) => {
  const panel = createServiceClient(LegacyInfoClient)

  const sites = topic.state((): LoadStatRecord[] => [])
  const databases = topic.state((): LoadStatRecord[] => [])
  const server = topic.state<LegacyServerInfo | undefined>(() => undefined)
  const graph = topic.state<LoadGraph['graph']>(() => undefined)

  async function loadOverview() {
    const { unlessLeft } = topic
    await Promise.all([
      unlessLeft(panel.getGraph(undefined, cacheableOptions('info-graph'))).then(
        (reply) => (graph.value = reply?.graph),
      ),
      unlessLeft(panel.getServerInfo(undefined, freshReadOptions())).then(
        (reply) => (server.value = reply && Object.keys(reply).length ? reply : undefined),
      ),
      unlessLeft(panel.getSiteList(undefined, cacheableOptions('info-sites'))).then(
        (reply) => (sites.value = listOf(reply)),
      ),
      unlessLeft(panel.getMysqlDbList(undefined, cacheableOptions('info-databases'))).then(
        (reply) => (databases.value = listOf(reply)),
      ),
    ])
  }

  const loadSiteStats = (site_id: string) => panel.getSiteStats({ site_id }, cacheableOptions('info-detailed-stats'))
  const loadDatabaseStats = (mysql_db_name: string) =>
    panel.getMysqlDbStats({ mysql_db_name }, cacheableOptions('info-detailed-stats'))

  async function loadDayStats(source: InfoLoadSource, date: string) {
    const method = source === InfoLoadSource.Sites ? 'getCpDay' : 'getMysqlCpDay'
    return listOf(await panel[method]({ date }, cacheableOptions('info-day-stats')))
  }
  const loadCpLast24 = async () => listOf(await panel.getCpLast24(undefined, cacheableOptions('info-cp-last-24')))

  /** Gives an account without a contact address its first one. */
  async function updateEmail(email: string) {
    const service = createServiceClient(InfoServiceHttpClient)
    await accept(service.updateInfo({ email }, noInvalidateOptions()), 'success', emailRefusals())
  }

  return {
    sites,
    databases,
    server,
    cpChart: computed(() => graph.value?.cp),
    mysqlChart: computed(() => graph.value?.mysql),
    accountQuote: computed(() => graph.value?.quote),
    accountBase: computed(() => listOf(graph.value?.base)),
    averageLoad: computed(() => listOf(graph.value?.averload)),

    serverFullName: computed(() =>
      server.value?.server_name ? `${server.value.server_name}.${settings.HOSTING_SERVER_DOMAIN}` : '',
    ),
    cpuName: computed(() => server.value?.server_cpu_name ?? ''),
    serverMemory: computed(() => server.value?.server_memory ?? 0),
    apacheVersion: computed(() => server.value?.server_apache_version ?? ''),
    mysqlVersion: computed(() => server.value?.server_mysql_version ?? ''),
    nginxVersion: computed(() => server.value?.server_nginx_version ?? ''),
    perlVersion: computed(() => server.value?.server_perl_version ?? ''),
    pythonVersion: computed(() => server.value?.server_python_version ?? ''),
    uptimeDays: computed(() => Math.ceil((server.value?.uptime?.total ?? 0) / 86_400)),
    /** The provider shows 500 MB more than the server reports. */
    memoryFreeMegabytes: computed(() => Math.ceil((server.value?.meminfo?.MemFree ?? 0) / 1000) + 500),
    loadAverage5: computed(() => Number(server.value?.loadavg?.la5) || 0),

    loadOverview,
    loadSiteStats,
    loadDatabaseStats,
    loadDayStats,
    loadCpLast24,
    updateEmail,
  }
})

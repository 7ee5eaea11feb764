import { editOf } from '@/core/changes/edits'
import { AppError, createAbortError } from '@/core/errors/errors'
import { accept, acceptState, panelCode, RefusalError } from '@/core/errors/refusals'
import { t } from '@/core/text/i18n'
import { createServiceClient } from '@/core/transport/clients'
import { LegacyDomainsClient } from '@/service-definitions/domains.legacy'
import {
  DomainServiceHttpClient,
  PhpServiceHttpClient,
  type DomainHttpInfo,
  type DomainPhpSettings,
  type PhpDirective,
  type PhpDirectiveValue,
} from '@/service-definitions/siteProtected.v1'
import { useCustomerStore } from '@/session/customer'
import { defineTopicStore } from '@/session/topicStore'
import { compareVersions } from '@/uikit/utilities'
import { PHP_VERSIONS } from '../hostingConstants'
import { formatDirective, splitByVersion } from '../phpDirectives'
import { refusals } from '../refusals'
import { useServerStore } from '../serverStore'
import type { SiteDomain } from '../siteModel'
import { useSitesStore } from '../sitesStore'

/** Stands in for a version that the chosen mode or the server doesn't have. */
const fallbackVersion = '5.6'

/** How the web server and PHP serve the domain whose settings are open. */
export const useDomainSettingsStore = defineTopicStore('domainSettings', (topic) => {
  const service = createServiceClient(DomainServiceHttpClient)
  const { siteList } = useSitesStore()
  const serverStore = useServerStore()
  const { customer } = useCustomerStore()

  // Saved after an empty reply, PHP would lose every directive that the customer has set.
  const php = topic.resource({
    empty: (): DomainPhpSettings => ({}),
    read: (options, domain_id: string) => service.getPhpSettings({ domain_id }, { ...options, refusesEmpty: true }),
  })
  const http = topic.resource({
    empty: (): DomainHttpInfo => ({}),
    read: (options, domain_id: string) => service.getHttpInfo({ domain_id }, { ...options, refusesEmpty: true }),
  })
  const catalogue = topic.resource({
    empty: (): PhpDirective[] => [],
    read: async (options) =>
      (await createServiceClient(PhpServiceHttpClient).getDirectiveList({}, options)).php_directive ?? [],
  })

  /** Directives that the last saving had to leave out. They come back with a mode and a version that know them. */
  const setAside = topic.state<PhpDirectiveValue[]>(() => [])
  /** Directives that were left out because the chosen PHP version doesn't know them. */
  const incompatible = topic.state<PhpDirectiveValue[]>(() => [])

  async function load({ id, php_version }: SiteDomain) {
    setAside.value = incompatible.value = []
    const settings = php.load(String(id))
    // A domain without PHP may have no PHP settings: then their failure is none.
    await Promise.all([php_version ? settings : settings.catch(() => {}), http.load(String(id)), catalogue.load()])
  }

  // PHP

  const isCgi = ({ cgi_enabled }: DomainPhpSettings) => Boolean(cgi_enabled) && !customer.isFreeHosting()

  function offeredVersions({ profiler_enabled }: SiteDomain, settings: DomainPhpSettings) {
    const versions = isCgi(settings) ? serverStore.availablePhpVersions : serverStore.availablePhpVersionsApacheModule
    // The server may have got a version that is newer than this panel: another one would break the site.
    const newer = [settings.php_version ?? ''].filter((own) => compareVersions(own, PHP_VERSIONS.at(-1)!) > 0)
    return [...newer, ...versions.filter((version) => version !== '4.4' || !profiler_enabled)]
  }
  function offeredVersion(domain: SiteDomain, settings: DomainPhpSettings) {
    return offeredVersions(domain, settings).find((version) => version === settings.php_version) ?? fallbackVersion
  }

  /** The service takes version, mode and directives only together: `edit` changes its part of the newest. */
  const updateDomainPhpSettings = (edit: (newest: DomainPhpSettings) => DomainPhpSettings) =>
    php.edit(
      async (newest, domain_id) => {
        // Without the catalogue every directive would count as unknown, and be dropped.
        if (!catalogue.data.length && !(await catalogue.load()).length) throw new AppError()
        const { php_version = '', cgi_enabled = false, user_php_directive: wanted = [] } = edit(newest)
        const directives = splitByVersion(wanted, catalogue.data, php_version)
        // In CGI mode the customer's own php.ini counts.
        const saved = { php_version, cgi_enabled, user_php_directive: cgi_enabled ? [] : directives.available }
        await siteList.change(() => service.updatePhpSettings({ domain_id, ...saved }))
        if (php.key === domain_id) {
          setAside.value = cgi_enabled ? wanted : directives.incompatible
          incompatible.value = directives.incompatible
        }
        return saved
      },
      { show: (settings, saved) => ({ ...settings, ...saved }) },
    )

  /**
   * A mode or version that would delete directives in force is not saved until the customer has `agreed` to each: the
   * result names them. They come back only for as long as the dialog is open.
   */
  async function setPhpMode(
    domain: SiteDomain,
    part: Pick<DomainPhpSettings, 'php_version' | 'cgi_enabled'>,
    agreed: PhpDirectiveValue[] = [],
  ) {
    let lost: PhpDirectiveValue[] = []
    const saving = updateDomainPhpSettings((newest) => {
      const wanted = { php_version: offeredVersion(domain, newest), cgi_enabled: isCgi(newest), ...part }
      const php_version = offeredVersion(domain, wanted)
      const own = newest.user_php_directive ?? []
      const { available } = splitByVersion(wanted.cgi_enabled ? [] : own, catalogue.data, php_version)
      lost = own.filter(({ name }) => !available.some((kept) => kept.name === name))
      const known = agreed.map(formatDirective)
      if (lost.every((directive) => known.includes(formatDirective(directive)))) lost = []
      else throw createAbortError()
      const returning = setAside.value.filter(({ name }) => !own.some((other) => other.name === name))
      return { ...wanted, php_version, user_php_directive: [...own, ...returning] }
    })
    await saving.catch((error: unknown) => {
      if (!lost.length) throw error
    })
    return lost
  }

  /** `shown`: the directives as the editor showed them. Those that the customer left alone keep their newest value. */
  function setPhpDirectives(shown: PhpDirectiveValue[], edited: PhpDirectiveValue[]) {
    const edit = editOf(shown, edited, ({ name }: PhpDirectiveValue) => name)
    return updateDomainPhpSettings((newest) => {
      // Another tab has switched to CGI: the directives would be dropped.
      if (isCgi(newest)) throw new AppError(t('Для домена включен режим cgi: директивы задаются в cgi-bin/php.ini'))
      return { php_version: newest.php_version, user_php_directive: edit(newest.user_php_directive ?? []) }
    })
  }

  const setDomainRedisSession = ({ id }: SiteDomain, enabled: boolean) =>
    php.change(
      () =>
        siteList.change(() =>
          accept(
            service.setRedisSessionStatus({ domain_id: String(id), redis_status: enabled }),
            'success',
            refusals(),
          ),
        ),
      {
        key: String(id),
        show: (settings) => ({ ...settings, redis_session: enabled, redis_service: enabled || settings.redis_service }),
      },
    )

  // HTTP

  function setDomainHttpVersion({ id }: SiteDomain, version: 1 | 2) {
    const isVersion = ({ http_version }: DomainHttpInfo) => (http_version === '2' ? 2 : 1) === version
    return http.change<DomainHttpInfo>(
      async () => {
        const mode = version === 2 ? 'ALLOW' : 'DISALLOW'
        const http_version = await accept(service.setHttp2Status({ domain_id: String(id), mode }), 'http_version')
        // The service refuses by naming the version that stays.
        if (!isVersion({ http_version })) throw new RefusalError()
        return { http_version }
      },
      { key: String(id), show: (info, changed) => ({ ...info, ...changed }) },
    )
  }

  /** Answers with the state now in force. */
  const setDomainForceHttps = ({ id, fqdn = '' }: SiteDomain, enabled: boolean) =>
    http
      .change(
        async () => {
          const request = createServiceClient(LegacyDomainsClient)
            .forceHttps({ fqdn, mode: enabled })
            .catch(panelCode(() => new RefusalError()))
          return { force_https: await acceptState(request, 'mode') }
        },
        { key: String(id), show: (info, changed) => ({ ...info, ...changed }) },
      )
      .then(({ force_https }) => force_https)

  return {
    php,
    http,
    catalogue,
    incompatible,
    load,
    isCgi,
    offeredVersions,
    offeredVersion,
    setPhpMode,
    setPhpDirectives,
    setDomainRedisSession,
    setDomainHttpVersion,
    setDomainForceHttps,
  }
})

import { computed, watch } from 'vue'
import { attempt } from '@/core/changes/outcome'
import type { Resource } from '@/core/changes/resource'
import { GlobalErrorHandler } from '@/core/errors/errorHandler'
import { AjaxJClientRequestError } from '@/core/errors/errors'
import { accept, type RefusalTable } from '@/core/errors/refusals'
import { t } from '@/core/text/i18n'
import { createServiceClient } from '@/core/transport/clients'
import { freshReadOptions } from '@/core/transport/requestPresets'
import {
  CMS_ALREADY_REMOVED,
  InstallCmsErrorCode,
  LegacyCmsClient,
  type InstallCmsReply,
  type InstalledCmsRow,
} from '@/service-definitions/cms.legacy'
import { useCustomerStore } from '@/session/customer'
import { defineTopicStore } from '@/session/topicStore'
import { showNotification } from '@/uikit/feedback/notifications'
import { toCmsCatalogItem, toCmsInstalledInfo, toCmsInstalledSite } from './cmsModel'

export interface CmsInstallForm {
  cmsName: string
  version: string
  siteId: string
  domainId: string
  siteName: string
  siteDescription: string
  adminLogin: string
  adminPassword: string
  adminEmail: string
  dbSuffix: string
  dbPassword: string
}

const pollInterval = 5_000

const refusals = (): RefusalTable<number> => ({
  [InstallCmsErrorCode.DbLimitExceeded]: t('Установка CMS невозможна: превышен лимит БД MySQL на аккаунте'),
  [InstallCmsErrorCode.DbAlreadyExist]: {
    text: t('Установка CMS невозможна: база данных с таким именем уже существует'),
    field: 'dbSuffix',
  },
  [InstallCmsErrorCode.DbPasswordContainUserName]: {
    text: t(
      'Установка CMS невозможна: пароль к БД не может совпадать с именем пользователя или частью имени пользователя',
    ),
    field: 'dbPassword',
  },
  [InstallCmsErrorCode.DbPasswordInvalid]: {
    text: t(
      'Установка CMS невозможна: пароль должен содержать от 6 до 30 символов и состоять из латинских букв разного регистра, а также цифр или спецсимволов (!\\";%#@^&*_()-+)',
    ),
    field: 'dbPassword',
  },
})

const hasCode = (error: unknown, code: number) =>
  error instanceof AjaxJClientRequestError && Number(error.code) === code

/** The sites that have a CMS. It watches running installations and tells how they end, whichever page is open. */
export const useCmsStore = defineTopicStore('cms', (topic) => {
  const customerStore = useCustomerStore()
  const client = createServiceClient(LegacyCmsClient)

  const installedList: Resource<InstalledCmsRow[]> = topic.resource({
    empty: (): InstalledCmsRow[] => [],
    read: async (options) => (await client.getSitesCms({}, options)).installed ?? installedList.data,
  })
  const installedCmsSites = computed(() => installedList.data.map(toCmsInstalledSite))
  const isInstalling = () => installedCmsSites.value.some((site) => site.statusIsInstalling())

  async function poll() {
    try {
      await installedList.load()
    } catch (error) {
      if (!hasCode(error, 403)) throw error
      updater.stop()
      GlobalErrorHandler.handleError(error)
    }
  }
  const updater = topic.polling({ ask: poll, until: () => !isInstalling(), interval: pollInterval, waitsFirst: true })

  watch(installedCmsSites, (sites, before) => {
    if (isInstalling() && !updater.isActive) void updater.start()
    for (const site of sites) {
      if (!before.find(({ id }) => id === site.id)?.statusIsInstalling()) continue
      if (site.statusIsInstalled())
        showNotification({ type: 'success', message: t('CMS {0} успешно установлена', [site.cmsDisplayName]) })
      if (site.statusIsError())
        showNotification({
          type: 'error',
          message: t('Во время установки {0} произошла ошибка', [site.cmsDisplayName]),
        })
    }
  })

  async function getCmsList() {
    const catalog = await client.getCmsToInstall({}, freshReadOptions())
    return (catalog.cms_to_install ?? []).map((entry) => toCmsCatalogItem(entry, catalog))
  }

  const getCmsInstalled = async (installId: string) =>
    toCmsInstalledInfo(await client.getInstalledCmsInfo({ install_id: installId }, freshReadOptions()))

  async function installCms(form: CmsInstallForm) {
    function send() {
      const message = {
        cms_name: form.cmsName,
        version: form.version,
        site_id: form.siteId,
        site_url: form.domainId,
        io: {
          site_name: form.siteName,
          site_description: form.siteDescription,
          admin_login: form.adminLogin,
          admin_password: form.adminPassword,
          admin_email: form.adminEmail,
        },
        db_suffix: form.dbSuffix,
        db_passwd: form.dbPassword,
      }
      const answer = client
        .installCms(message, { refusesEmpty: true })
        .then((reply) =>
          reply.mysql_error == null ? { begun: reply } : { error: { code: Number(reply.mysql_error) } },
        )
      return accept(answer, 'begun', refusals())
    }
    async function findBegun(): Promise<InstallCmsReply | false> {
      const installed = await installedList.readNewest()
      const isRunning = installed.some((row) => String(row.site_id) === form.siteId && row.status === 'installing')
      return isRunning && { sites_cms: { installed } }
    }
    const reply = await installedList.change(() => attempt(send, { done: findBegun }), {
      show: (rows, { sites_cms }) => sites_cms?.installed ?? rows,
    })
    if (!reply.sites_cms?.installed) void installedList.refresh()
    void customerStore.reloadCustomer(true) // it counts the databases
    return reply
  }

  async function uninstallCms(installId: string, removeDb = false) {
    await installedList.change(
      () =>
        client.deleteCms({ install_id: installId, remove_db: removeDb }).catch((error: unknown) => {
          if (!hasCode(error, CMS_ALREADY_REMOVED)) throw error
        }),
      {
        show: (rows) => rows.filter(({ id }) => String(id) !== installId),
        reload: true,
      },
    )
    void customerStore.reloadCustomer(true)
  }

  return {
    installedList,
    installedCmsSites,
    getCmsSites: () => installedList.load(),
    getCmsList,
    getCmsInstalled,
    /** An empty reply is no empty directory: what lies there would be overwritten unasked. */
    checkSiteFiles: (siteId: string) =>
      client.checkSiteFiles({ site_id: siteId }, { ...freshReadOptions(), refusesEmpty: true }),
    installCms,
    uninstallCms,
  }
})

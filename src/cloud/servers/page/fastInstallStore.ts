import { reachCloudGoal } from '@/cloud/console'
import { useEventBus, useGlobalEvents } from '@/core/async/buses'
import { outcomeOf } from '@/core/changes/outcome'
import { GlobalErrorHandler } from '@/core/errors/errorHandler'
import { contains } from '@/core/listLanguage'
import { useService } from '@/core/services'
import { getStorageItem, removeStorageItem, setStorageItem, StorageTag } from '@/core/storage/storage'
import { t } from '@/core/text/i18n'
import { createServiceClient } from '@/core/transport/clients'
import type { RequestOptions } from '@/service-definitions/request'
import { ManageServiceHttpClient, type VpsInfo } from '@/service-definitions/vps.v1'
import { useCustomerStore } from '@/session/customer'
import { defineTopicStore } from '@/session/topicStore'
import { PendingActionQueue, PendingActionType } from '@/shell/routing/pendingActions'
import { router } from '@/shell/routing/router'
import { showNotification } from '@/uikit/feedback/notifications'
import { generatePassword } from '@/uikit/fields/passwords'
import { sleep } from '@/uikit/utilities'
import { mapField, SoftwareFieldType, type SoftwareField } from '../marketplace/software'
import { VpsConfigurationGroup } from '../configurations/configurations'
import type { CreateVpsInput } from '../order/serverOrder'
import { accessInfoOf, singleServerOrder } from '../order/singleServerOrder'
import { serverListPath, serverPath } from '../serverPath'
import { useVpsStore } from '../vpsStore'

const pauseAfterFailure = 2500

/** A placeholder dies with the page. The name of the server that it stood for is kept, by its slug, for a day. */
const orderedNames = 'VpsFastInstall'
const forADay = { lifetime: 86_400, tags: [StorageTag.CUSTOMER] }

const groupOf = ({ configuration }: VpsInfo) => configuration?.group || VpsConfigurationGroup.Standard

/** What the create form needs to offer the same server again. */
function toPendingOrder(placeholder: VpsInfo) {
  const { id = '', configurable, cpu_count = 0, memory = 0, disk_size = 0 } = placeholder.configuration ?? {}
  return {
    configuration: configurable ? { params: { cpuCores: cpu_count, memorySize: memory, diskSize: disk_size } } : { id },
    regionId: placeholder.region ?? '',
    software: { id: Number(placeholder.software?.id) },
    group: groupOf(placeholder),
  }
}

/** Orders the server that a placeholder stands for. It goes on when the customer leaves the page, and runs only once. */
export const useFastInstallStore = defineTopicStore('vps-fast-install', (topic) => {
  const vpsStore = useVpsStore()
  const customerStore = useCustomerStore()
  const begun = topic.state(() => new Set<string>())

  function valueOf({ type, common, auto_generated, allow_tech_domain }: SoftwareField) {
    if (type === SoftwareFieldType.Email) return customerStore.customer.getContMail()
    if (type === SoftwareFieldType.Password && auto_generated) return generatePassword(8, 'hard')
    if (type === SoftwareFieldType.Domain && allow_tech_domain) return vpsStore.reserveVpsSubdomain()
    return common.default_value
  }

  async function toInput(placeholder: VpsInfo): Promise<CreateVpsInput> {
    const { configuration = {}, software, display_name, region } = placeholder
    const fields = software?.field_data?.flatMap((field) => mapField(field) ?? []) ?? []
    const values = await Promise.all(fields.map(async (field) => [field.common.variable ?? '', await valueOf(field)]))
    return {
      configuration,
      software: { id: Number(software?.id), variables: Object.fromEntries(values) },
      display_name,
      password: generatePassword(12, 'hard'),
      zorun_ssh_access_allowed: true,
      region,
      configuration_group: groupOf(placeholder),
      network_interfaces: [{ public: { allocate_new: {} } }],
    }
  }

  const isShown = (placeholder: Pick<VpsInfo, 'slug'>) => router.currentRoute.value.params.slug === placeholder.slug
  const report = (goal: string) => reachCloudGoal(goal, { customerId: String(customerStore.customer.getId()) })

  async function showServer(placeholder: VpsInfo, server: VpsInfo, password?: string) {
    vpsStore.newServerAccessInfo = accessInfoOf(server, password)
    useGlobalEvents().emit('vps.create', { id: server.id })
    useEventBus().emit('restart:terminal')
    showNotification({ type: 'success', message: t('Запущено создание VPS') })
    void customerStore.reloadCustomer(true)
    if (!isShown(placeholder)) return report('vps-fast-install-success:leave')
    report('vps-fast-install-success:wait')
    await router.replace(serverPath(server))
  }

  async function offerForm(placeholder: VpsInfo) {
    removeStorageItem(placeholder.slug, orderedNames)
    if (!isShown(placeholder)) return report('vps-fast-install-error:leave')
    useService(PendingActionQueue)
      .clear()
      .add({ type: PendingActionType.CloudVps, body: toPendingOrder(placeholder) })
    report('vps-fast-install-error:wait')
    await router.replace('/cloud/servers/create')
    showNotification({ type: 'info', message: t('Уточните данные виртуального сервера и подтвердите создание') })
  }

  /** Says that the server may exist. It doesn't offer the order form, which would invite to a second one. */
  async function admitDoubt(placeholder: Pick<VpsInfo, 'slug'>) {
    if (isShown(placeholder)) await router.replace(serverListPath)
    const message = t('Не удалось узнать, создан ли сервер. Проверьте список серверов, прежде чем заказывать снова.')
    showNotification({ type: 'warning', message, isAboutMoney: true })
  }

  const send = singleServerOrder()
  /** Undefined: no server was ordered. */
  async function order(placeholder: VpsInfo) {
    let isSent = false
    try {
      const input = await toInput(placeholder)
      isSent = true
      return { server: await send(input), password: input.password }
    } catch (error) {
      GlobalErrorHandler.handleIfThrowable(error)
      await sleep(pauseAfterFailure)
      return isSent && outcomeOf(error) === 'unknown' ? ('unknown' as const) : undefined
    }
  }

  async function completeFastInstall(placeholder: VpsInfo) {
    if (begun.value.has(placeholder.id)) return
    begun.value.add(placeholder.id)
    setStorageItem(placeholder.slug, placeholder.display_name, orderedNames, forADay)
    try {
      const result = await order(placeholder)
      if (!vpsStore.isFakeVps(placeholder)) return // the account has been left
      if (result === 'unknown') await admitDoubt(placeholder)
      else if (result) await showServer(placeholder, result.server, result.password)
      else await offerForm(placeholder)
    } finally {
      // Only after its page has closed: that would ask the back end for it as for a real server.
      vpsStore.removeFakeVps(placeholder.id)
      useGlobalEvents().emit('vps.remove', { id: placeholder.id })
    }
  }

  /** The server of a placeholder that a reload has taken, found by its name. Nothing is ordered again. */
  async function findOrdered(slug: string, options: RequestOptions) {
    const name = await getStorageItem<string>(slug, orderedNames)
    if (!name) return undefined
    const request = { filter: contains('display_name', name), sort: 'date_create desc' }
    const { vps = [] } = await createServiceClient(ManageServiceHttpClient).getList(request, options)
    const server = vps.find(({ display_name }) => display_name === name)
    if (!server) await admitDoubt({ slug })
    else if (!begun.value.has(slug)) {
      const message = t('Сервер заказан. Если вы не успели сохранить пароль, сбросьте его в настройках сервера.')
      showNotification({ type: 'info', message })
    }
    return server
  }

  return { completeFastInstall, findOrdered }
})

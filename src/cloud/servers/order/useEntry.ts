import { until } from '@vueuse/core'
import { onBeforeMount, ref } from 'vue'
import { useRoute, useRouter } from 'vue-router'
import { refreshAfterLoad, useCloudChanges, useCoalescedReload } from '@/cloud/console'
import { DRIVE_QUERY_PARAMETER, findFreeDrive, useVpsNetworkStore } from '@/cloud/network'
import { ifSoon } from '@/core/async/ifSoon'
import { ifNotFound } from '@/core/errors/refusals'
import { nextTask } from '@/uikit/browser/nextTask'
import { forever, getStorageItem, setStorageItem } from '@/core/storage/storage'
import { escapeHtml } from '@/core/text/html'
import { t } from '@/core/text/i18n'
import { inLanguage } from '@/core/text/inLanguage'
import { useDomainStore } from '@/domains'
import type { ConfigurationParams, Snapshot, VpsConfiguration } from '@/service-definitions/vps.v1'
import { useCustomerStore } from '@/session/customer'
import { failPage } from '@/shell/frame/pageLoad'
import { showErrorPage } from '@/shell/routing/errorPage'
import { usePresence } from '@/uikit/actions/usePresence'
import { showNotification } from '@/uikit/feedback/notifications'
import { useCloudBackupStore } from '../backups/backupStore'
import { VpsConfigurationGroup } from '../configurations/configurations'
import { initialSoftwareVariables } from '../marketplace/fields/variables'
import { useVpsImageStore } from '../images/imageStore'
import { backendGroup, fits, haveSameSizes, needOfSoftware } from '../configurations/matching'
import { VpsSourceType } from './serverOrder'
import { getSoftwareFullDisplayName, isOs, type SoftwareEntry } from '../marketplace/software'
import { serverEvents } from '../useServerPage'
import { useVpsStore } from '../vpsStore'
import type { Draft } from './draft'
import { toDriveItem, type DriveItem } from './driveItems'
import { takePendingOrder, wasLedToOrder, type PendingOrder } from './pendingOrder'
import { CREATE_PATH, restoreForm } from './savedForm'
import type { PrivateNetworkChoice } from './usePrivateNetwork'
import type { Selection } from './useSelection'

const warn = (message: string) => showNotification({ type: 'warning', message })

const storedKeys = ['SelectedSshKeys', 'VpsCreateComponent'] as const
export const rememberSshKeys = (ids: number[]) =>
  setStorageItem(storedKeys[0], ids, storedKeys[1], { lifetime: forever })

/** Loads what the form offers and fills it in: from the address, an order begun before signing in, or the saved form. */
export function useEntry(draft: Draft, selection: Selection, privateNetwork: PrivateNetworkChoice) {
  const route = useRoute()
  const router = useRouter()
  const presence = usePresence()
  const vpsStore = useVpsStore()
  const backupStore = useCloudBackupStore()
  const imageStore = useVpsImageStore()
  const isReady = ref(false)
  /** Where the sliders start. Undefined: at what the source needs. */
  let sliders: ConfigurationParams | undefined
  /** The drive for which the server is ordered. The form opens in its region. */
  let drive: DriveItem | undefined

  async function findNamedDrive() {
    const [id] = [route.query[DRIVE_QUERY_PARAMETER]].flat()
    const found = id ? await findFreeDrive(id).catch(ifNotFound(undefined)) : undefined
    drive = found && toDriveItem(found)
  }

  async function takeSshKeys() {
    const [keyIds] = await Promise.all([
      getStorageItem<unknown>(...storedKeys).catch(() => null),
      vpsStore.loadSshKeys(),
    ])
    // Unless the customer has chosen some already.
    if (!draft.sshKeys.length)
      draft.sshKeys = vpsStore.sshKeys.filter(({ id }) => Array.isArray(keyIds) && keyIds.includes(id))
  }

  async function load() {
    const { snapshotId, imageId } = route.params
    // In two goes: a phone takes long to send a dozen requests.
    const others = nextTask().then(() => {
      const [snapshots, images] = [backupStore.loadSnapshots(), imageStore.loadImages()]
      return Promise.all([
        // Only a server made from a snapshot or an image has to wait for them.
        snapshotId ? snapshots : ifSoon(snapshots),
        imageId ? images : ifSoon(images),
        ifSoon(takeSshKeys()),
        ifSoon(useDomainStore().loadDomains()),
        ifSoon(useVpsNetworkStore().loadNetworkPricing()),
        ifSoon(privateNetwork.loadInfo()),
        findNamedDrive(),
      ])
    })
    await Promise.all([vpsStore.loadSoftwareList(), vpsStore.loadConfigurations(), vpsStore.loadRegions(), others])
  }

  const takeSoftware = (software?: SoftwareEntry) =>
    Object.assign(draft, { software, variables: initialSoftwareVariables(software) })

  function takeConfiguration(id: unknown) {
    const found = vpsStore.configurations.find((other) => other.available && String(other.id) === id)
    if (!found) warn(t('Выбранной конфигурации больше нет в продаже. Проверьте размер сервера'))
    if (found) Object.assign(draft, { group: found.group ?? draft.group, regionId: found.region ?? draft.regionId })
    return (draft.fixedConfiguration = found)
  }

  function fillFromAddress({ configurationId, snapshotId, imageId } = route.params) {
    if (snapshotId) {
      draft.sourceType = VpsSourceType.Snapshot
      const isThere = ({ id, status }: Snapshot) => id === snapshotId && status !== 'CREATING' && status !== 'DELETED'
      draft.snapshot = backupStore.snapshots.find(isThere)
    } else if (imageId) {
      draft.sourceType = VpsSourceType.Image
      draft.image = imageStore.imagesCollection.find(({ id, status }) => id === imageId && status === 'CREATED')
    } else if (configurationId) {
      const configuration = takeConfiguration(configurationId)
      const isFitting = (software?: SoftwareEntry) => software && fits(configuration!, needOfSoftware(software))
      if (configuration && !isFitting(draft.software))
        takeSoftware(vpsStore.softwareList.find((software) => isOs(software) && isFitting(software)))
    } else return false
    const source = draft.snapshot ?? draft.image
    if (snapshotId && !source) warn(t('Снапшот удален или еще не готов. Выберите другой'))
    if (imageId && !source) warn(t('Образ удален или еще не готов. Выберите другой'))
    draft.regionId = source?.region ?? draft.regionId
    return true
  }

  /** Gives the configuration that was asked for, if that very server can be ordered. */
  function fillFromPendingOrder(order: PendingOrder): VpsConfiguration | undefined {
    const software = vpsStore.softwareList.find(({ id }) => id === order.softwareId)
    if (!software?.is_available) {
      const message = t(
        '<b>{0} сейчас недоступно.</b> Вместо него выбрано программное обеспечение по умолчанию. Вы можете изменить выбор ниже.',
        [escapeHtml(getSoftwareFullDisplayName(software))],
      )
      return void showNotification({ type: 'warning', message, trustedHtml: true })
    }
    takeSoftware(software)
    draft.regionId = order.regionId || draft.regionId
    draft.group = order.group || draft.group
    draft.pendingGoals = order.goals
    if (order.configurationId) {
      const found = takeConfiguration(order.configurationId)
      return order.regionId && order.regionId !== draft.regionId ? undefined : found
    }
    sliders = order.sliders
    if (sliders) draft.group = VpsConfigurationGroup.CustomStandard
    return sliders && { ...sliders, configurable: true }
  }

  /** Whether just this size is sold: the back end may enlarge what the sliders allow. */
  async function isSold(asked: VpsConfiguration) {
    if (!asked.configurable) return asked.id === draft.fixedConfiguration?.id
    await until(() => selection.isPricing).toBe(false)
    return selection.isCustom && haveSameSizes(asked, selection.configuration)
  }

  /** Leads to the page of a placeholder, which sends the order. */
  function orderUnattended(asked: VpsConfiguration) {
    const configuration = { ...asked, group: backendGroup(draft.group) }
    const { slug } = vpsStore.createFakeVps({ configuration, region: draft.regionId, software: draft.software })
    return router.replace(`/cloud/servers/${slug}`)
  }

  async function enter(hasStayed: () => boolean, wasLed: boolean) {
    draft.regionId = vpsStore.defaultRegionId
    // The project choice loads by itself, and the order may be quicker.
    draft.projectId = [route.query.project_id].flat()[0] ?? ''
    takeSoftware(vpsStore.softwareList.find(({ metadata, is_available }) => metadata?.is_pinned && is_available))
    const pending = takePendingOrder()
    const saved = vpsStore.vpsCreateViewData
    let asked: VpsConfiguration | undefined
    const { [DRIVE_QUERY_PARAMETER]: named, ...query } = route.query
    if (fillFromAddress()) await router.replace({ path: CREATE_PATH, query: route.query })
    else if (pending) asked = fillFromPendingOrder(pending)
    else if (saved) {
      restoreForm(draft, saved)
      sliders = saved.sliders
    }

    if (drive) draft.regionId = drive.regionId
    const isOpen = vpsStore.findRegionById(draft.regionId)?.available
    if (!isOpen) {
      const name = inLanguage(vpsStore.findRegionById(draft.regionId), 'name') || draft.regionId
      warn(
        draft.snapshot || draft.image
          ? t('В регионе {0} сейчас нельзя создать сервер, а снапшоты и образы остаются в своём регионе', [name])
          : t('В регионе {0} сейчас нельзя создать сервер. Проверьте регион и цену заказа', [name]),
      )
    }
    selection.enterRegion(isOpen ? draft.regionId : vpsStore.defaultRegionId)
    if (drive && isOpen) draft.drives = [drive]
    else if (named) warn(t('Сетевой диск нельзя подключить к новому серверу'))
    if (named) await router.replace({ query })
    selection.match(draft.fixedConfiguration)
    if (draft.joinsPrivateNetwork && draft.privateNetwork?.region !== draft.regionId) void privateNetwork.prepare()
    if (draft.snapshot) void selection.checkSnapshotLicence()
    const refreshing = selection.refresh(sliders ?? selection.need)
    await (selection.isCustom ? refreshing : ifSoon(refreshing)) // only the sliders need their limits

    const hasFreeDays = useCustomerStore().customer.getFreeDays() > 0
    // A licence has a price of its own, which nobody has seen yet.
    const isPlain = !draft.software?.license_info
    const mayOrder = wasLed && pending?.isUnattended && isOpen && isPlain && !hasFreeDays
    if (mayOrder && asked && (await isSold(asked)) && hasStayed()) await orderUnattended(asked)
    else isReady.value = true
  }

  onBeforeMount(async () => {
    const hasStayed = presence.begin()
    const wasLed = wasLedToOrder()
    try {
      await load()
    } catch (error) {
      return failPage(error, !hasStayed())
    }
    if (!hasStayed()) return
    if (vpsStore.configurations.some(({ available }) => available)) await enter(hasStayed, wasLed)
    else showErrorPage(500)
  })

  // Snapshots and images in the making get ready while the form is open.
  useCloudChanges(
    serverEvents,
    useCoalescedReload(() =>
      Promise.all([refreshAfterLoad(backupStore.resources.snapshots), refreshAfterLoad(imageStore.resources.images)]),
    ),
  )

  return { isReady }
}

import { computedAsync } from '@vueuse/core'
import { computed, defineAsyncComponent } from 'vue'
import { isCloudPageOpen, useServiceActions } from '@/cloud/console'
import { isRefusal } from '@/core/errors/refusals'
import { isNative } from '@/core/native/native'
import { t } from '@/core/text/i18n'
import type { VpsInfo } from '@/service-definitions/vps.v1'
import { useCustomerStore } from '@/session/customer'
import { useRunning } from '@/uikit/actions/useRunning'
import { openWindowFor } from '@/uikit/browser/windows'
import type { Dialog } from '@/uikit/dialogs/useDialog'
import type { RowAction } from '@/uikit/lists/RowActions.vue'
import { serverPath } from '../serverPath'
import { useVpsAvailability } from '../useVpsAvailability'
import { useVpsStore } from '../vpsStore'
import { useServerActionStore } from './serverActionStore'

// A list of servers must not wait for what a click may open.
const CloudCommonServerRemoveModal = defineAsyncComponent(
  () => import('../settings/removal/CloudCommonServerRemoveModal.vue'),
)
const CloudCommonServerEditModal = defineAsyncComponent(() => import('./CloudCommonServerEditModal.vue'))
const CloudCommonServerEnableFmAccessModal = defineAsyncComponent(
  () => import('./CloudCommonServerEnableFmAccessModal.vue'),
)
const CloudCommonServerRestartModal = defineAsyncComponent(() => import('./CloudCommonServerRestartModal.vue'))
const CloudCommonServerShutdownModal = defineAsyncComponent(() => import('./CloudCommonServerShutdownModal.vue'))
const CloudServersSlugRescueModal = defineAsyncComponent(() => import('./CloudServersSlugRescueModal.vue'))
const CloudImagesCreateModal = defineAsyncComponent(() => import('../images/create/CloudImagesCreateModal.vue'))

type ActionName =
  | 'start'
  | 'restart'
  | 'stop'
  | 'fileManager'
  | 'rescue'
  | 'settings'
  | 'edit'
  | 'pin'
  | 'move'
  | 'createImage'
  | 'remove'

/** What the card and the page offer for a server; what it doesn't allow now is absent. `show` gets a changed record. */
export function useServerActions(vps: () => VpsInfo, dialog: Dialog, show: (changed: VpsInfo) => void) {
  const store = useServerActionStore()
  const vpsStore = useVpsStore()
  const customerStore = useCustomerStore()
  const allows = useVpsAvailability(vps)
  const commonActionsOf = useServiceActions(dialog, 'vps')
  const [starting, openingFiles] = [useRunning(), useRunning()]

  const hasImages = computedAsync(() => isCloudPageOpen('/cloud/images'), false)

  const dialogProps = () => ({ vps: vps(), onClose: show })
  const enableFileManager = () => dialog.open(CloudCommonServerEnableFmAccessModal, dialogProps)

  const startServer = () => starting.run(async () => show(await store.start(vps())))

  const openServerFileManager = () =>
    openingFiles.run(async () => {
      const { id, zorun_ssh_access_allowed } = vps()
      try {
        // Where a refusal is to be expected, no window flashes up for it.
        const found = zorun_ssh_access_allowed ? undefined : await store.findFileManager(id)
        await openWindowFor(async () => found ?? store.findFileManager(id))
      } catch (error) {
        if (!isRefusal(error, 'SSH_ACCESS_NOT_ALLOWED')) throw error
        if (!dialog.isOpen) enableFileManager()
      }
    })

  const actions = computed((): Partial<Record<ActionName, RowAction>> => {
    const server = vps()
    if (vpsStore.isFakeVps(server)) return {}
    const hasSettings = allows.settingsIsAvailable.value && !customerStore.customer.isBlocked()
    const when = (isOffered: boolean, action: RowAction) => (isOffered ? action : undefined)
    return {
      start: when(allows.startIsAvailable.value && !server.unarchiving, {
        title: t('Включить'),
        icon: 'play-16-outlined',
        isRunning: starting.isRunning.value,
        run: startServer,
      }),
      restart: when(allows.restartIsAvailable.value, {
        title: t('Перезагрузить'),
        icon: 'renew-16-outlined',
        run: () => dialog.open(CloudCommonServerRestartModal, dialogProps),
      }),
      stop: when(allows.stopIsAvailable.value, {
        title: t('Выключить'),
        icon: 'power-20-outlined',
        run: () => dialog.open(CloudCommonServerShutdownModal, dialogProps),
      }),
      // A page of the older panel, whose session the phone's in-app browser lacks.
      fileManager: when(!isNative() && allows.fileManageIsAvailable.value && allows.hasExternalIpv4.value, {
        title: t('Файловый менеджер'),
        icon: 'folder-16-outlined',
        isRunning: openingFiles.isRunning.value,
        run: openServerFileManager,
      }),
      rescue: when(allows.rescueIsAvailable.value, {
        title: server.rescue_mode ? t('Выключить Rescue-режим') : t('Rescue-режим'),
        icon: 'wrench-16-outlined',
        run: () => dialog.open(CloudServersSlugRescueModal, dialogProps),
      }),
      settings: when(hasSettings, {
        title: t('Настройки'),
        icon: 'settings-16-outlined',
        to: `${serverPath(server)}/settings`,
      }),
      edit: when(!!server.manage_enabled, {
        title: t('Изменить название и аватар'),
        icon: 'edit-16-outlined',
        run: () => dialog.open(CloudCommonServerEditModal, dialogProps),
      }),
      ...commonActionsOf(server),
      createImage: when(hasImages.value && allows.createImageIsAvailable.value, {
        title: t('Создать образ'),
        icon: 'img-20-outlined',
        run: () => dialog.open(CloudImagesCreateModal, { currentVps: vps() }),
      }),
      remove: when(hasSettings, {
        title: t('Удалить'),
        icon: 'trash-16-outlined',
        isDanger: true,
        run: () => dialog.open(CloudCommonServerRemoveModal, () => ({ vps: vps() })),
      }),
    }
  })

  return { actions, enableFileManager }
}

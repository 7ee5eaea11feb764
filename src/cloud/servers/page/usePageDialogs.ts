import { computed, watch } from 'vue'
import { useRoute, useRouter } from 'vue-router'
import type { VpsInfo } from '@/service-definitions/vps.v1'
import type { Dialog } from '@/uikit/dialogs/useDialog'
import { ownLicence } from '../marketplace/licences'
import CloudServersSlugLicenseChangeModal from '../software/CloudServersSlugLicenseChangeModal.vue'
import CloudServersSlugModuleOrderModal from '../software/CloudServersSlugModuleOrderModal.vue'
import CloudServersSlugSoftwareDetailsModal from '../software/CloudServersSlugSoftwareDetailsModal.vue'
import { useVpsAvailability } from '../useVpsAvailability'
import { useVpsStore } from '../vpsStore'
import CloudServersSlugServerAccessModal from './CloudServersSlugServerAccessModal.vue'

const dialogKeys = ['extra', 'extra_action', 'license_id', 'new_license_id']

/** The dialogs that a server's page opens by itself: the access data of a new server, and what its address names. */
export function usePageDialogs(vps: () => VpsInfo, dialog: Dialog, enableFileManager: () => void) {
  const route = useRoute()
  const router = useRouter()
  const vpsStore = useVpsStore()
  const { softwareIsInstalled } = useVpsAvailability(vps)

  const access = computed(() =>
    vpsStore.newServerAccessInfo?.slug === vps().slug ? vpsStore.newServerAccessInfo : undefined,
  )
  watch(
    access,
    (accessData) => {
      if (!accessData) return
      const onClose = () => (vpsStore.newServerAccessInfo = undefined)
      // The password is shown only once: a stray click must not take it away.
      dialog.open(
        CloudServersSlugServerAccessModal,
        { accessData, vpsName: vps().display_name, onClose },
        { persistent: true },
      )
    },
    { immediate: true },
  )

  const showSoftware = () =>
    dialog.open(CloudServersSlugSoftwareDetailsModal, () => ({ software: vps().software ?? {} }))
  const orderModule = () => dialog.open(CloudServersSlugModuleOrderModal, { vps: vps() })

  function changeLicense() {
    const { license_id, new_license_id } = route.query // `applyQueryExtras` takes them out of the address
    // Right after a change the server's record is still on its way.
    dialog.open(CloudServersSlugLicenseChangeModal, () => ({
      vps: vps(),
      licenseId: Number(license_id ?? ownLicence(vps().software?.license ?? [])?.id),
      newLicenseId: Number(new_license_id) || undefined,
    }))
  }

  function askedDialog() {
    const { extra, extra_action } = route.query
    if (extra === 'fm-access') return enableFileManager
    if (!softwareIsInstalled.value) return undefined
    if (extra === 'installed-software') return showSoftware
    if (extra_action === 'change-license') return changeLicense
    return extra_action === 'order-module' ? orderModule : undefined
  }

  /** The address forgets what has been opened, so that neither a reload nor the next page asks again. */
  function applyQueryExtras() {
    const open = askedDialog()
    if (!open || access.value || route.params.slug !== vps().slug || vpsStore.isFakeVps(vps())) return
    open()
    const query = Object.fromEntries(Object.entries(route.query).filter(([key]) => !dialogKeys.includes(key)))
    return router.replace({ query, hash: route.hash })
  }
  watch([() => route.query, access], applyQueryExtras, { immediate: true })

  return { showSoftware, changeLicense, orderModule }
}

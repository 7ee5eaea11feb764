import { computed } from 'vue'
import { notEquals } from '@/core/listLanguage'
import type { ServiceType } from '@/service-definitions/cloud.v1'
import { useCustomerStore } from '@/session/customer'

export const CLOUD_DATABASE_TYPES: readonly ServiceType[] = [
  'MYSQL5',
  'MYSQL8',
  'MYSQL84',
  'POSTGRESQL14',
  'POSTGRESQL15',
  'POSTGRESQL164',
]

/** Fixed switches of the managed databases; the console's projects, monitoring and dialogs follow them too. */
export const CLOUD_DATABASE_FEATURES = {
  monitoring: true,
  backup: false,
  projects: true,
  pinning: false,
  avatarEditing: false,
}

export function useCloudFeatures() {
  const customerStore = useCustomerStore()
  const isProjectsEnabled = CLOUD_DATABASE_FEATURES.projects
  const hidden = isProjectsEnabled ? [] : CLOUD_DATABASE_TYPES
  return {
    isBackupEnabled: computed(() => CLOUD_DATABASE_FEATURES.backup || customerStore.customer.isDev()),
    isProjectsEnabled,
    isHiddenInProjects: (type: ServiceType) => hidden.includes(type),
    /** To be appended to a filter. */
    hiddenInProjectsFilter: hidden.map((type) => ` AND ${notEquals('type', type)}`).join(''),
  }
}

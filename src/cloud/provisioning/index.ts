import { defineAsyncComponent } from 'vue'
import { withTexts } from '@/shell/sections/defineSection'

export * from './configurations'
export type * from './handOvers'
export * from './matching'
export { accessInfoOf, singleServerOrder } from './singleServerOrder'
export type { CreateVpsInput } from './serverOrder'
export * from './software'
export { useLiveVpsList } from './useLiveVpsList'
export { useVpsConfigurator } from './useVpsConfigurator'
export { useVpsStore } from './vpsStore'
export { default as SoftwareDescription } from './SoftwareDescription.vue'
export { default as CloudCommonSoftwareGroup } from './CloudCommonSoftwareGroup.vue'

export { useCloudBackupStore } from './backups/backupStore'
export { useVpsImageStore } from './images/imageStore'
export { default as ChoiceTabs } from './create/ChoiceTabs.vue'
export { groupTabs } from './groupTabs'
export { byWeight } from './catalogue/catalogue'
export { provideServerForm } from './fields/serverForm'
export { initialSoftwareVariables, showVariableErrors } from './fields/variables'

const texts = () => import('./en.json')

/** Content of a dialog: makes an image, also of the server `currentVps` alone. */
export const CloudImagesCreateModal = defineAsyncComponent(
  withTexts(() => import('./images/create/CloudImagesCreateModal.vue'), texts),
)

// The blocks of a form that installs software.
export const CloudCommonSoftwareList = defineAsyncComponent(
  withTexts(() => import('./catalogue/CloudCommonSoftwareList.vue'), texts),
)
export const CloudCommonSoftwareInfo = defineAsyncComponent(
  withTexts(() => import('./catalogue/CloudCommonSoftwareInfo.vue'), texts),
)
export const CloudCommonSoftwareFields = defineAsyncComponent(
  withTexts(() => import('./fields/CloudCommonSoftwareFields.vue'), texts),
)
export const CloudCommonSshKeySelect = defineAsyncComponent(
  withTexts(() => import('./access/CloudCommonSshKeySelect.vue'), texts),
)
export const CloudCommonVpsPassword = defineAsyncComponent(
  withTexts(() => import('./access/CloudCommonVpsPassword.vue'), texts),
)

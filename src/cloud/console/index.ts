export { default as CloudAvatarField } from './avatars/CloudAvatarField.vue'
export { default as CloudCommonServiceAvatar } from './avatars/CloudCommonServiceAvatar.vue'
export { useAvatarDraft } from './avatars/useAvatarDraft'
export { useEntityAvatar } from './avatars/useEntityAvatar'
export { default as CloudCommonConfigurationList } from './configurator/CloudCommonConfigurationList.vue'
export { default as CloudCommonVpsConfigurator } from './configurator/CloudCommonVpsConfigurator.vue'
export { default as ResourceSlider } from './configurator/ResourceSlider.vue'
export { formatChannel, processorName } from './configurator/figures'
export { default as CloudCommonEditServiceModal } from './dialogs/CloudCommonEditServiceModal.vue'
export { default as CloudEditCard } from './dialogs/CloudEditCard.vue'
export { default as CloudRemoveCard } from './dialogs/CloudRemoveCard.vue'
export {
  changeCloudServiceConfiguration,
  removeCloudService,
  renameCloudService,
  serviceNameRefusals,
} from './dialogs/cloudServices'
export { default as CloudCommonAdvancedSettings } from './layout/CloudCommonAdvancedSettings.vue'
export { default as CloudCommonDiffList } from './layout/CloudCommonDiffList.vue'
export { default as CloudCommonLayoutCard } from './layout/CloudCommonLayoutCard.vue'
export { default as CloudCommonLayoutCardDescription } from './layout/CloudCommonLayoutCardDescription.vue'
export { default as CloudCommonLayoutCardHeader } from './layout/CloudCommonLayoutCardHeader.vue'
export { default as CloudCommonLayoutCardTitle } from './layout/CloudCommonLayoutCardTitle.vue'
export { default as CloudCommonLayoutHeader, type CloudBack } from './layout/CloudCommonLayoutHeader.vue'
export { default as CloudCommonLayoutTable } from './layout/CloudCommonLayoutTable.vue'
export { default as CloudCommonNotFound } from './layout/CloudCommonNotFound.vue'
export { default as CloudCommonRegion } from './layout/CloudCommonRegion.vue'
export { default as CloudRegionName } from './layout/CloudRegionName.vue'
export { useCloudHead } from './layout/cloudHead'
export { keepView, useLayoutTableModel, type LayoutTableModel, type SortEntry } from './layout/layoutTableModel'
export { default as CloudManualButton } from './layout/CloudManualButton.vue'
export { manualUrl } from './layout/manualUrl'
export { default as CloudBetaBanner } from './lists/CloudBetaBanner.vue'
export { default as CloudEntityCard } from './lists/CloudEntityCard.vue'
export { default as CloudListHero } from './lists/CloudListHero.vue'
export { default as CloudPromo } from './lists/CloudPromo.vue'
export { default as CloudServiceList } from './lists/CloudServiceList.vue'
export { default as CloudServiceCard } from './lists/CloudServiceCard.vue'
export { toRowActions, useServiceActions } from './lists/serviceActions'
export type { CloudList, ListWish } from './lists/listChoices'
export { mergePagedSources, type PagedSource } from './lists/mergePagedSources'
export { afterLeadingRow, useCloudList, useLoadedCloudList, useWholeCloudList } from './lists/useCloudList'
export { useComponentView } from './lists/useComponentView'
export { mark, reachCloudGoal } from './marks'
export { default as CloudNameField } from './names/CloudNameField.vue'
export { generateDefaultName } from './names/generateDefaultName'
export { default as CloudCommonClearFreeDaysModal } from './ordering/CloudCommonClearFreeDaysModal.vue'
export { default as CloudCommonOrderCreate } from './ordering/CloudCommonOrderCreate.vue'
export { default as CloudCommonOrderItems } from './ordering/CloudCommonOrderItems.vue'
export { default as CloudCommonPeriodSwitch } from './ordering/CloudCommonPeriodSwitch.vue'
export { default as CloudStoragePrice } from './ordering/CloudStoragePrice.vue'
export { default as CloudOrderBlock } from './ordering/CloudOrderBlock.vue'
export {
  formatCloudPrice,
  formatPricePerPeriod,
  periodWord,
  useOrderItems,
  usePriceSwitch,
  type OrderItem,
} from './ordering/prices'
export { countCloudServices, singleServiceOrder } from './ordering/serviceOrders'
export { useCloudOrder } from './ordering/useCloudOrder'
export { default as CloudServiceFrame } from './pages/CloudServiceFrame.vue'
export {
  cloudServiceEvents,
  refreshAfterLoad,
  useCloudChanges,
  useCoalescedReload,
  type CloudEvents,
} from './pages/useCloudChanges'
export { default as CloudServiceGate } from './pages/CloudServiceGate.vue'
export { default as CloudServiceHead } from './pages/CloudServiceHead.vue'
export { useCloudServicePage } from './pages/useCloudServicePage'
export { useServicePage, type ServicePage } from './pages/useServicePage'
export { billedGroup } from './products/billedGroup'
export type * from './products/cloudProduct'
export { isCloudPageOpen, loadCloudProducts } from './products/cloudProducts'
export { cloudServiceKind, serviceEntity } from './products/cloudServiceKind'
export { changesByEvent, getVpsIdFromLiveEvent, idInPayload } from './products/liveEvents'
export { default as CloudProjectsCommonPinToggleButton } from './ranks/CloudProjectsCommonPinToggleButton.vue'
export { useRegionStore } from './regionStore'
export { provideBillingPeriod, useBillingPeriod, type BillingPeriod } from './settings/billingPeriod'
export { CLOUD_DATABASE_FEATURES, CLOUD_DATABASE_TYPES, useCloudFeatures } from './settings/cloudFeatures'
export { default as CloudCommonStatus } from './status/CloudCommonStatus.vue'
export { useCloudStatusBadge, type CloudStatusBadge } from './status/useCloudStatusBadge'
export { default as CloudCommonStatsBlock } from './statistics/CloudCommonStatsBlock.vue'
export { default as CloudCommonStatsCard } from './statistics/CloudCommonStatsCard.vue'
export { default as CloudCommonStatsCharts } from './statistics/CloudCommonStatsCharts.vue'
export { default as CloudCommonStatsPeriod } from './statistics/CloudCommonStatsPeriod.vue'
export { machineCharts, type StatsSeriesSet, type StatsService } from './statistics/machineCharts'
export {
  getStatsPeriodFromQuery,
  parseStatsPeriod,
  StatsPeriod,
  statsPeriodName,
  usualPeriods,
} from './statistics/periods'
export { readMachineLoad, readMachineStats } from './statistics/machineStats'
export { buildStatsGrid, fillStatsGaps, trimStatsSeries, type ChartPoint } from './statistics/series'
export type { StatsChart } from './statistics/statsChart'
export { useStats, type Stats } from './statistics/useStats'
export { default as CloudCommonMonitoringModal } from './monitoring/CloudCommonMonitoringModal.vue'
export { metricLabel } from './monitoring/labels'
export { useCloudMonitoringStore } from './monitoring/monitoringStore'
export { default as CloudCommonChangeServiceProjectModal } from './projectChoice/CloudCommonChangeServiceProjectModal.vue'
export { default as CloudCommonProjectAttachment } from './projectChoice/CloudCommonProjectAttachment.vue'
export { default as CloudCommonProjectSelect } from './projectChoice/CloudCommonProjectSelect.vue'
export { useProjectPageDialog } from './projects/page/pageDialog'
export { useCloudSidebarStore } from './sidebar/sidebarStore'
export { usePinning } from './sidebar/usePinning'
export { listCloudServices, readCloudService } from './dialogs/cloudServices'
export { useServiceChanges } from './dialogs/serviceChanges'
export { default as CloudAddDomainCard } from './domains/CloudAddDomainCard.vue'
export { default as CloudDomainTrouble } from './domains/CloudDomainTrouble.vue'
export { offeredDomains, offeredSubdomains, readDomainTrouble, type DomainTrouble } from './domains/subdomains'
export { default as CloudServiceRemoveCard } from './dialogs/CloudServiceRemoveCard.vue'
export { default as CloudProductList } from './lists/CloudProductList.vue'
export { default as CloudProductFrame, type ProductPages } from './pages/CloudProductFrame.vue'
export { default as CloudOrderForm } from './ordering/CloudOrderForm.vue'
export { useOrderBasics } from './ordering/useOrderBasics'
export { default as CloudCommonStatsPeriodRow } from './statistics/CloudCommonStatsPeriodRow.vue'
export { isManageable } from './status/isManageable'
export { default as CloudTrafficCard } from './traffic/CloudTrafficCard.vue'
export * from './traffic/trafficCharts'

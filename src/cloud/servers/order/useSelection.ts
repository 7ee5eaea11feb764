import { computed, reactive, ref, watch } from 'vue'
import { processorName } from '@/cloud/console'
import { latest } from '@/core/async/latest'
import { AppError } from '@/core/errors/errors'
import { t } from '@/core/text/i18n'
import type { ConfigurationParams, Snapshot, VpsConfiguration } from '@/service-definitions/vps.v1'
import type { Image } from '@/service-definitions/vpsImageManager.v1'
import { showNotification } from '@/uikit/feedback/notifications'
import { fitToSliders, VpsConfigurationGroup } from '../configurations/configurations'
import { initialSoftwareVariables } from '../marketplace/fields/variables'
import { imageDiskSize } from '../images/imageStore'
import {
  backendGroup,
  firstFitting,
  fits,
  haveSameSizes,
  needOfSoftware,
  offeredConfigurations,
  sizesOf,
  type Need,
} from '../configurations/matching'
import { VpsSourceType } from './serverOrder'
import { readLicence } from '../marketplace/licences'
import type { SoftwareEntry } from '../marketplace/software'
import { useVpsConfigurator } from '../configurations/useVpsConfigurator'
import { useVpsStore } from '../vpsStore'
import type { Draft } from './draft'

const { Standard, HiCPU, CustomStandard } = VpsConfigurationGroup

export type Selection = ReturnType<typeof useSelection>

/** The draft remembers software, snapshot and image side by side: this is the one that counts. */
export function sourceOf({
  sourceType,
  software,
  snapshot,
  image,
}: Draft): Pick<Draft, 'software' | 'snapshot' | 'image'> {
  if (sourceType === VpsSourceType.Snapshot) return { snapshot }
  return sourceType === VpsSourceType.Image ? { image } : { software }
}

function tellChange(before?: VpsConfiguration, now?: VpsConfiguration) {
  if (!before || !now) return
  const processor = processorName(now.group)
  const isSameProcessor = processor === processorName(before.group)
  if (isSameProcessor && haveSameSizes(before, now)) return
  const message = t('Конфигурация сервера изменена')
  showNotification({ type: 'info', message: isSameProcessor ? message : `${message}: ${processor}` })
}

/** Keeps source, region, group, configuration and the sliders' calculator in step. */
export function useSelection(draft: Draft) {
  const vpsStore = useVpsStore()
  const calculator = useVpsConfigurator()
  const isRefreshing = ref(false)
  const refreshes = latest()
  const licenceChecks = latest()

  const isCustom = computed(() => draft.group === CustomStandard)
  const configuration = computed(() => (isCustom.value ? calculator.configuration.value : draft.fixedConfiguration))
  const offeredIn = (group: string) => offeredConfigurations(vpsStore.configurations, draft.regionId, group)
  const offered = computed(() => offeredIn(draft.group))
  const need = computed((): Need => {
    const { software, snapshot, image } = sourceOf(draft)
    if (software) return needOfSoftware(software)
    if (snapshot) return sizesOf(snapshot.configuration)
    return image ? { disk_size: imageDiskSize(image) } : {}
  })

  /** Keeps the fixed configuration while it is offered and large enough. `before`: what the customer has seen. */
  function match(before?: VpsConfiguration) {
    if (!isCustom.value) {
      const large = offered.value.filter((other) => fits(other, need.value))
      draft.fixedConfiguration =
        large.find(({ id }) => id === draft.fixedConfiguration?.id) ?? firstFitting(large, need.value)
    }
    tellChange(before, configuration.value)
  }

  function recalculate(params = calculator.params.value) {
    if (!params || !calculator.isAvailable.value || isRefreshing.value || draft.group === HiCPU) return
    calculator.setProps({ ...sourceOf(draft), regionId: draft.regionId, group: backendGroup(draft.group) })
    calculator.updateParams(params, { immediate: true, silent: !isCustom.value })
  }

  function leaveCustomGroup(before?: VpsConfiguration) {
    if (!isCustom.value) return
    draft.group = Standard
    match(before)
  }
  watch(
    [calculator.isAvailable, calculator.params],
    ([isAvailable], [, shown]) => isAvailable || leaveCustomGroup(shown),
  )

  /** Asks for the sliders' limits in this region, then for the price of `start`, or of where the sliders stand by then. */
  async function refresh(start?: Partial<ConfigurationParams>) {
    const isNewest = refreshes.begin()
    isRefreshing.value = true
    const info = await calculator.loadConfiguratorInfo(draft.regionId).catch(() => undefined)
    if (!isNewest()) return
    isRefreshing.value = false
    const wanted = start ?? calculator.params.value
    const settings = info?.is_available ? info.settings : undefined
    const before = configuration.value ?? wanted
    calculator.settings.value = settings
    calculator.isAvailable.value = !!settings
    // Another region's price must not stand if the calculation fails.
    if (!settings || calculator.configuration.value?.region !== draft.regionId)
      calculator.configuration.value = undefined
    if (!settings) return leaveCustomGroup(before)
    const params = fitToSliders(settings, wanted)
    if (isCustom.value) tellChange(wanted, params)
    recalculate(params)
  }

  /** Snapshots and images stay in their region. */
  function enterRegion(regionId: string) {
    draft.regionId = regionId
    if (draft.snapshot?.region !== regionId) draft.snapshot = undefined
    if (draft.image?.region !== regionId) draft.image = undefined
    if (!isCustom.value && !offered.value.length) draft.group = Standard
  }

  function changeSource(change: Partial<Draft>) {
    Object.assign(draft, change)
    match(configuration.value)
    recalculate()
  }

  function selectRegion(regionId: string) {
    const before = configuration.value
    enterRegion(regionId)
    match(before)
    return refresh()
  }

  function selectGroup(group: string) {
    const before = configuration.value
    draft.group = group
    match(before && { ...before, group }) // its processor is the customer's own choice, and no news
    return refresh()
  }

  function selectSoftware(software: SoftwareEntry) {
    const isSameProduct = software.id === draft.software?.id
    if (isSameProduct && software.license_info?.id === draft.software?.license_info?.id) return
    changeSource({ software, variables: isSameProduct ? draft.variables : initialSoftwareVariables(software) })
  }

  async function checkSnapshotLicence() {
    const isNewest = licenceChecks.begin()
    const { name = '', version = '' } = draft.snapshot?.installed_software ?? {}
    draft.isSnapshotLicensed = false
    const software = await vpsStore.getSoftwareInfo(name, version).catch(() => undefined)
    if (isNewest()) draft.isSnapshotLicensed = !!software?.license?.length
  }

  function selectSnapshot(snapshot: Snapshot) {
    if (snapshot.id === draft.snapshot?.id) return
    changeSource({ snapshot })
    void checkSnapshotLicence()
  }

  /** The sliders start from the fixed configuration that was picked last. */
  function selectConfiguration(picked: VpsConfiguration) {
    draft.fixedConfiguration = picked
    recalculate(sizesOf(picked))
  }

  /** The price as it is now, for an order. If the chosen configuration is no longer sold, the order stops. */
  async function reloadPrice() {
    const licence = sourceOf(draft).software?.license_info
    const [newest] = await Promise.all([
      licence?.id ? readLicence(licence.id) : licence,
      isCustom.value ? calculator.reprice() : vpsStore.resources.offer.ensureFresh(),
    ])
    if (licence) draft.software = { ...draft.software, license_info: newest }
    if (isCustom.value) return
    const before = draft.fixedConfiguration
    match()
    if (draft.fixedConfiguration?.id !== before?.id)
      throw new AppError(t('Выбранная конфигурация больше не продаётся. Проверьте заказ и повторите его'))
  }

  return reactive({
    reloadPrice,
    calculator,
    isCustom,
    configuration,
    /** The price on the screen is not yet that of the choices. */
    isPricing: computed(() => isCustom.value && (isRefreshing.value || calculator.isLoading.value)),
    need,
    offered,
    offeredIn,
    match,
    refresh,
    enterRegion,
    checkSnapshotLicence,
    selectSourceType: (sourceType: VpsSourceType) => changeSource({ sourceType }),
    selectSoftware,
    selectSnapshot,
    selectImage: (image: Image) => changeSource({ image }),
    selectRegion,
    selectGroup,
    selectConfiguration,
  })
}

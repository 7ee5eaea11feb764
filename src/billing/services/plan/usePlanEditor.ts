import { computed, onScopeDispose, ref, shallowRef } from 'vue'
import { useServicesStore } from '@/billing'
import { useResource } from '@/core/changes/useResource'
import { GlobalErrorHandler } from '@/core/errors/errorHandler'
import { createServiceClient } from '@/core/transport/clients'
import {
  LegacyPlanGroup,
  LegacyServicesClient,
  type CurrentServicesInfo,
  type LegacyPlan,
  type LegacyPlanOption,
  type PlanCalculation,
  type PlanOptionsChange,
  type PlanRequest,
} from '@/service-definitions/services.legacy'
import { useCustomerStore } from '@/session/customer'
import {
  findCurrentPlan,
  getAccountPlanGroup,
  hasSteps,
  optionsOf,
  PlanGroup,
  withSliderAt,
  type PlansByGroup,
} from './plans'

/** Dragging tells every step: only where the slider rests so long is it priced. */
const sliderRest = 250

interface Catalogue {
  info: CurrentServicesInfo
  accountGroup: PlanGroup
  plansByGroup: PlansByGroup
}

/** The plan that the customer is putting together, and its price. */
export function usePlanEditor() {
  const services = useServicesStore()
  const { customer } = useCustomerStore()

  const catalogue = useResource({
    waits: true,
    empty: (): Catalogue => ({ info: {}, accountGroup: PlanGroup.Regular, plansByGroup: {} }),
    async read(options): Promise<Catalogue> {
      const info = await services.loadCurrentServices()
      const plans = info.availablePlans ?? []
      const accountGroup = getAccountPlanGroup(info.is_vip, info.is_bitrix, plans)
      if (accountGroup !== PlanGroup.Regular) return { info, accountGroup, plansByGroup: { [accountGroup]: plans } }
      const client = createServiceClient(LegacyServicesClient)
      const [vip, bitrix] = await Promise.all(
        [LegacyPlanGroup.Vip, LegacyPlanGroup.Bitrix].map((group) => client.getPlansInfo({ group }, options)),
      )
      return { info, accountGroup, plansByGroup: { regular: plans, vip, bitrix } }
    },
  })
  const currentPlan = computed(() => findCurrentPlan(catalogue.data.info))

  const selectedGroup = ref(PlanGroup.Regular)
  const selectedPlan = shallowRef<LegacyPlan>()
  const pendingChange = shallowRef<PlanOptionsChange>()
  const planOptions = shallowRef<LegacyPlanOption[]>([])
  /** The selected plan's options as they were first priced. */
  const baseline = shallowRef<LegacyPlanOption[]>()
  const calculation = shallowRef<PlanCalculation | null>(null)
  /** Only while it is "priced" does `calculation` belong to what is selected. */
  const pricing = ref<'calculating' | 'priced' | 'unpriced'>('unpriced')

  const request = computed(
    (): PlanRequest | undefined =>
      selectedPlan.value && { plan_id: selectedPlan.value.id, options: pendingChange.value },
  )
  const ownOptions = () => optionsOf(selectedPlan.value).map((option) => ({ ...option, locked: false }))

  let calculationSerial = 0
  let rest: ReturnType<typeof setTimeout> | undefined
  function dropPrice(state: 'calculating' | 'unpriced') {
    clearTimeout(rest)
    pricing.value = state
    return ++calculationSerial
  }

  async function calculate() {
    if (!request.value) return
    const serial = dropPrice('calculating')
    try {
      const reply = await services.calculatePlanOptions(request.value)
      if (serial !== calculationSerial) return
      calculation.value = reply
      pricing.value = reply ? 'priced' : 'unpriced'
      if (!reply) pendingChange.value = undefined // the sliders go back, and so does what they stood for
      planOptions.value = reply ? optionsOf(reply) : ownOptions()
      baseline.value ??= planOptions.value
    } catch (error) {
      if (serial === calculationSerial) pricing.value = 'unpriced'
      GlobalErrorHandler.handleIfThrowable(error)
    }
  }

  function selectPlan(plan: LegacyPlan | undefined, group: PlanGroup, isPriced = !customer.isCloudPlan()) {
    selectedGroup.value = group
    selectedPlan.value = plan
    pendingChange.value = baseline.value = undefined
    calculation.value = null
    planOptions.value = ownOptions()
    dropPrice('unpriced')
    if (isPriced) void calculate()
  }

  const undo = () => selectPlan(currentPlan.value, catalogue.data.accountGroup, true)

  function moveSlider(value: number, option: LegacyPlanOption) {
    if (!baseline.value) return
    pendingChange.value = withSliderAt(pendingChange.value, baseline.value, option, value)
    dropPrice('calculating')
    rest = setTimeout(calculate, sliderRest)
  }

  function clear() {
    catalogue.reset()
    undo()
  }
  async function load() {
    clear()
    await catalogue.load()
    undo()
  }
  onScopeDispose(clear)

  return {
    catalogue,
    currentPlan,
    selectedGroup,
    selectedPlan,
    planOptions,
    calculation,
    pricing,
    request,
    canMoveSliders: computed(() => Boolean(baseline.value)),
    hasChanges: computed(() => selectedPlan.value?.id !== currentPlan.value?.id || hasSteps(pendingChange.value)),
    load,
    calculate,
    selectPlan,
    moveSlider,
    undo,
  }
}

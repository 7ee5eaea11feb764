import { useVpsStore } from '@/cloud/servers'
import { ifSoon } from '@/core/async/ifSoon'
import { isAppError } from '@/core/errors/errors'
import { useK8sStore } from '../store/k8sStore'
import { isTester } from './isTester'
import { recalculateLivePrices } from './useLivePrice'

const closedCodes: unknown[] = ['TEMPORARILY_UNAVAILABLE', 'UNAVAILABLE_FOR_REGION']

/** A region that is closed to orders offers no sizes. The pages of a cluster that stands there (`isExisting`) do without. */
const sizesOf = <Settings>(loading: Promise<Settings>, isExisting = false) =>
  loading.catch((error: unknown) => {
    if (!isExisting || !isAppError(error) || !closedCodes.includes(error.code)) throw error
  })

export function loadMasterOffer(region?: string, isExisting?: boolean) {
  const store = useK8sStore()
  const sizes = sizesOf(store.getControlPlaneConfiguratorSettings({ region }), isExisting)
  return Promise.all([sizes, store.getControlPlanePresets({ region })])
}

export function loadWorkerOffer(region?: string, isExisting?: boolean) {
  const store = useK8sStore()
  const sizes = sizesOf(store.getWorkerGroupConfigurations({ region }), isExisting)
  return Promise.all([sizes, isTester() && store.getWorkerGroupPresets({ region })])
}

export const loadRegionOffer = (region: string) => Promise.all([loadMasterOffer(region), loadWorkerOffer(region)])

/** For an order's `reloadPrice`: the presets, and what was calculated of them or for the sliders. */
export async function reloadPrices(region?: string, isExistingGroup?: boolean) {
  const store = useK8sStore()
  const hasGroupPresets = isExistingGroup || isTester()
  await Promise.all([
    !isExistingGroup && store.getControlPlanePresets({ region }),
    hasGroupPresets && store.getWorkerGroupPresets({ region }),
  ])
  await recalculateLivePrices()
}

/** What a group's editor can do without: the back end refuses too many nodes and forbidden labels too. */
export function loadGroupOptions() {
  const store = useK8sStore()
  const readings: Promise<unknown>[] = [useVpsStore().loadSshKeys(), store.getLimits(), store.getLabelsBlacklist()]
  return Promise.all(readings.map((reading) => ifSoon(reading)))
}

import { useVpsStore } from '@/cloud/provisioning'
import { useK8sStore } from '../store/k8sStore'

export function loadMasterOffer(region?: string) {
  const store = useK8sStore()
  return Promise.all([store.getControlPlaneConfiguratorSettings({ region }), store.getControlPlanePresets({ region })])
}

export function loadWorkerOffer(region?: string) {
  const store = useK8sStore()
  return Promise.all([store.getWorkerGroupConfigurations({ region }), store.getWorkerGroupPresets({ region })])
}

export const loadRegionOffer = (region: string) => Promise.all([loadMasterOffer(region), loadWorkerOffer(region)])

/** What a group's editor and options need in any region. */
export function loadGroupOptions() {
  const store = useK8sStore()
  return Promise.all([useVpsStore().loadSshKeys(), store.getLimits(), store.getLabelsBlacklist()])
}

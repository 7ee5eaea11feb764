import { useCloudHead } from '@/cloud/console'
import { useK8sStore } from '../store/k8sStore'

/** The browser's title of one of a cluster's pages: its own, then the cluster's name. */
export function useClusterHead(title: () => string) {
  const store = useK8sStore()
  useCloudHead(() => [title(), store.getClusterDisplayName()].filter(Boolean).join(' | '))
}

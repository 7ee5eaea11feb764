import { useRoute, useRouter } from 'vue-router'
import { useK8sStore } from '../store/k8sStore'

/**
 * For the page of a cluster or group that is being removed: `leaveAfter(removal, path)` leads on with no "not found" in
 * between, and the store forgets the record. A removal that throws keeps the page.
 */
export function useLeaving() {
  const store = useK8sStore()
  const router = useRouter()
  const route = useRoute()

  return async function leaveAfter(removal: () => Promise<unknown>, path: string) {
    const from = route.path
    store.isLeaving = true
    try {
      await removal()
      if (route.path === from) await router.replace({ path, query: route.query })
    } finally {
      store.isLeaving = false
      void store.resources.cluster.refresh()
      void store.resources.groups.refresh()
    }
  }
}

import { reactive } from 'vue'
import { attempt } from '@/core/changes/outcome'
import { isRefusal, unlessRefused } from '@/core/errors/refusals'
import { t } from '@/core/text/i18n'
import type { AddonInfo } from '@/service-definitions/k8s.v1'
import { k8sRefusal } from '../refusals'
import { useK8sStore } from '../store/k8sStore'

/** The customer's last call for an add-on, while it runs or after it has failed. */
export interface AddonCall {
  kind: 'install' | 'remove'
  hasFailed?: boolean
}

const kinds = {
  install: {
    method: 'installAddon',
    status: 'INSTALLING',
    failure: (name?: string) =>
      t(
        'Ошибка при установке {0}. Если вам не удалось решить проблему самостоятельно, обратитесь в техническую поддержку.',
        [name],
      ),
  },
  remove: {
    method: 'deleteAddon',
    status: 'REMOVING',
    failure: (name?: string) =>
      t(
        'Ошибка при удалении {0}. Попробуйте повторить действие. Если проблема остаётся, обратитесь в техническую поддержку.',
        [name],
      ),
  },
} as const

/** Installs and removes, one call an add-on at a time. The list keeps them: a search may take a card away meanwhile. */
export function useAddonCalls(cluster_id: string) {
  const store = useK8sStore()
  const calls = reactive(new Map<string, AddonCall>())

  async function call(kind: AddonCall['kind'], addon: AddonInfo) {
    const { name } = addon
    if (calls.has(name) && !calls.get(name)?.hasFailed) return
    const { method, status } = kinds[kind]
    const failure = kinds[kind].failure(addon.display_name)

    function send() {
      const sent: Promise<{ error?: { code: string } }> = store.api.addon[method]({ cluster_id, name })
      return unlessRefused(sent, (error) => k8sRefusal(error, failure))
    }
    calls.set(name, { kind })
    try {
      await store.resources.addons.change(() => attempt(send, { failure }), {
        show: (addons) => addons.map((other) => (other.name === name ? { ...other, status } : other)),
        reload: true,
      })
      calls.delete(name)
    } catch (error) {
      // The other refusals have words of their own, and say nothing of the add-on's state.
      if (isRefusal(error) && error.code !== 'INTERNAL_ERROR') calls.delete(name)
      else calls.set(name, { kind, hasFailed: true })
      throw error
    }
  }

  return { calls, call }
}

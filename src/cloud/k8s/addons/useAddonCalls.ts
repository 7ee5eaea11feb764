import { reactive } from 'vue'
import { failsAs, unlessDone } from '@/core/errors/lostReply'
import { unlessRefused } from '@/core/errors/refusals'
import { t } from '@/core/text/i18n'
import { freshReadOptions } from '@/core/transport/requestPresets'
import type { AddonInfo } from '@/service-definitions/k8s.v1'
import { k8sRefusal } from '../refusals'
import { useK8sStore } from '../store/k8sStore'
import { isInstalling } from './addonRules'

/** The customer's last call for an add-on, while it runs or after it has failed. */
export interface AddonCall {
  kind: 'install' | 'remove'
  hasFailed?: boolean
}

const kinds = {
  install: {
    method: 'installAddon',
    status: 'INSTALLING',
    isDone: (now: AddonInfo, before: AddonInfo) =>
      isInstalling(now) || (now.status === 'INSTALLED' && before.status !== 'INSTALLED'),
    failure: (name?: string) =>
      t(
        'Ошибка при установке {0}. Если вам не удалось решить проблему самостоятельно, обратитесь в техническую поддержку.',
        [name],
      ),
  },
  remove: {
    method: 'deleteAddon',
    status: 'REMOVING',
    isDone: (now: AddonInfo) => now.status === 'REMOVING' || !now.is_installed,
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
    const { method, status, isDone } = kinds[kind]
    const failure = kinds[kind].failure(addon.display_name)

    async function lookUp() {
      const reply = await store.api.addon.getAvailableAddons({ cluster_id }, freshReadOptions())
      return reply.addon?.some((now) => now.name === name && isDone(now, addon)) && { error: undefined }
    }
    function send() {
      const sent: Promise<{ error?: { code: string } }> = store.api.addon[method]({ cluster_id, name })
      return unlessRefused(sent.catch(unlessDone(lookUp)), (error) => k8sRefusal(error, failure))
    }

    calls.set(name, { kind })
    try {
      await store.resources.addons
        .change(send, {
          show: (addons) => addons.map((other) => (other.name === name ? { ...other, status } : other)),
          reload: true,
        })
        .catch(failsAs(failure))
      calls.delete(name)
    } catch (error) {
      // A refusal with words of its own says nothing of the add-on's state.
      if (error instanceof Error && error.message === failure) calls.set(name, { kind, hasFailed: true })
      else calls.delete(name)
      throw error
    }
  }

  return { calls, call }
}

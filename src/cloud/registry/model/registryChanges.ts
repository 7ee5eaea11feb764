import { useGlobalEvents } from '@/core/async/buses'
import { createOnce } from '@/core/changes/createOnce'
import { outcomeOf } from '@/core/changes/outcome'
import type { Resource } from '@/core/changes/resource'
import { accept, isRefusal } from '@/core/errors/refusals'
import { equals } from '@/core/listLanguage'
import { t } from '@/core/text/i18n'
import { freshReadOptions } from '@/core/transport/requestPresets'
import type {
  CreateRegistryRequest,
  CreateTokenRequest,
  Registry,
  SuccessReply,
} from '@/service-definitions/registry.v1'
import type { Topic } from '@/session/topicStore'
import { unexplained, type RegistryApi } from './registryApi'

/**
 * Each throws what is refused, and is announced on the bus. `list` shows it at once, since the reload that follows may
 * fail.
 */
export function registryChanges(api: RegistryApi, topic: Topic, list: Resource<Registry[]>) {
  const bus = useGlobalEvents()

  function showInList(id: string, facts: Partial<Registry>) {
    list.update((all) => all.map((registry) => (registry.id === id ? { ...registry, ...facts } : registry)))
  }

  function announce(id: string, change: 'update' | 'remove') {
    if (change === 'remove') list.update((all) => all.filter((registry) => registry.id !== id))
    bus.emit(`registry.${change}`, { id })
  }

  async function announced<Reply>(id: string, sent: Promise<Reply>, change: 'update' | 'remove' = 'update') {
    try {
      const reply = await topic.unlessLeft(sent)
      announce(id, change)
      return reply
    } catch (error) {
      // What the screen shows may be out of date.
      if (isRefusal(error, 'REGISTRY_NOT_FOUND')) announce(id, 'remove')
      else if (outcomeOf(error) !== 'left') announce(id, 'update')
      throw error
    }
  }

  const succeeded = (sent: Promise<SuccessReply>) =>
    accept(accept(topic.unlessLeft(sent), 'success', unexplained), 'success', unexplained)

  async function changed(id: string, sent: Promise<{ registry?: Registry }>) {
    const registry = await announced(id, accept(sent, 'registry', unexplained))
    showInList(id, { description: '', ...registry }) // an emptied one is left out
    return registry
  }

  return {
    /** The sender of one form's order. */
    registryOrder() {
      const send = createOnce({
        order: () => 'registry',
        failure: t('Не удалось создать реестр. Попробуйте ещё раз — если ошибка повторится, напишите в поддержку.'),
        create: (request: CreateRegistryRequest) =>
          accept(api.registry.createRegistry(request), 'registry', unexplained),
        find: async ({ name }) =>
          (await api.registry.listRegistries({ filter: equals('name', name) }, freshReadOptions())).registry_list
            ?.registry ?? [],
      })
      return async (request: CreateRegistryRequest) => {
        const created = await topic.unlessLeft(send(request))
        bus.emit('registry.create', { id: created.id ?? '' })
        return created
      }
    },

    updateRegistry: (registry_id: string, names: { name: string; description: string }) =>
      changed(registry_id, api.registry.updateRegistry({ registry_id, ...names })),

    updateAccessMode: (registry_id: string, access_mode: Registry['access_mode']) =>
      changed(registry_id, api.registry.updateAccessMode({ registry_id, access_mode })),

    /** Announced by the console's dialog. */
    async updateProject(registry_id: string, project_id: string) {
      await succeeded(api.registry.updateProject({ registry_id, project_id }))
      showInList(registry_id, { project_id })
    },

    /** Announced by the sidebar. */
    async updatePinned(registry_id: string, pinned: boolean, after_rank?: string) {
      await api.registry.updatePinned({ registry_id, pinned, after_rank })
      showInList(registry_id, { ui_pinned: pinned })
    },

    deleteRegistry: (registry_id: string) =>
      announced(registry_id, succeeded(api.registry.deleteRegistry({ registry_id })), 'remove'),

    deleteRepository: (registry_id: string, repository: string) =>
      announced(registry_id, succeeded(api.repository.deleteRepository({ registry_id, repository }))),

    deleteTag: (registry_id: string, repository: string, tag: string) =>
      announced(registry_id, succeeded(api.repository.deleteTag({ registry_id, repository, tag }))),

    /** The secret goes to the caller and nowhere else; with a lost reply it is lost too. */
    createToken: (request: CreateTokenRequest) =>
      announced(request.registry_id, accept(api.token.createToken(request), 'created_token', unexplained)),

    deleteToken: (registry_id: string, token_id: string) =>
      announced(registry_id, succeeded(api.token.deleteToken({ registry_id, token_id }))),
  }
}

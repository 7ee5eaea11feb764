import { useGlobalEvents } from '@/core/async/buses'
import type { Resource } from '@/core/changes/resource'
import { createOnce, isUnanswered, unlessDone } from '@/core/errors/lostReply'
import { accept, isRefusal } from '@/core/errors/refusals'
import { equals } from '@/core/listLanguage'
import { freshReadOptions } from '@/core/transport/requestPresets'
import type {
  CreateRegistryRequest,
  CreateTokenRequest,
  Registry,
  SuccessReply,
} from '@/service-definitions/registry.v1'
import type { Topic } from '@/session/topicStore'
import { unexplained, type RegistryApi } from './registryApi'
import { registryReads } from './registryReads'

const fresh = () => ({ ...freshReadOptions(), share: false })

/**
 * Each throws what is refused, asks after a lost reply, and is announced on the bus. `list` shows it at once, since the
 * reload that follows may fail.
 */
export function registryChanges(api: RegistryApi, topic: Topic, list: Resource<Registry[]>) {
  const read = registryReads(api)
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
      else if (isRefusal(error) || isUnanswered(error)) announce(id, 'update')
      throw error
    }
  }

  const succeeded = (sent: Promise<SuccessReply>, isDone: () => Promise<unknown>) =>
    accept(accept(topic.unlessLeft(sent), 'success', unexplained), 'success', unexplained).catch(
      unlessDone<unknown>(isDone),
    )

  async function findWith(id: string, facts: Partial<Registry>) {
    const registry = await read.getRegistry(id, fresh())
    return (
      Object.entries(facts).every(([name, value]) => (registry?.[name as keyof Registry] ?? '') === value) && registry
    )
  }

  async function changed(id: string, facts: Partial<Registry>, sent: Promise<{ registry?: Registry }>) {
    const answered = accept(topic.unlessLeft(sent), 'registry', unexplained)
    const registry = await announced(id, answered.catch(unlessDone(() => findWith(id, facts))))
    showInList(id, facts)
    return registry
  }

  /** The service compares names without regard to case. */
  const named = (name: string) => ({ filter: equals('name', name) })
  const lacks = ({ items }: { items: { name: string }[] }, name: string) => !items.some((item) => item.name === name)

  return {
    /** The sender of one form's order. */
    registryOrder() {
      const send = createOnce({
        tellsEarlier: true, // it may have been made open to all
        create: (request: CreateRegistryRequest) =>
          accept(api.registry.createRegistry(request), 'registry', unexplained),
        findNamesakes: async ({ name }) =>
          (await api.registry.listRegistries(named(name), fresh())).registry_list?.registry ?? [],
      })
      return async (request: CreateRegistryRequest) => {
        const { created } = await topic.unlessLeft(send(request))
        bus.emit('registry.create', { id: created.id ?? '' })
        return created
      }
    },

    updateRegistry: (registry_id: string, names: { name: string; description: string }) =>
      changed(registry_id, names, api.registry.updateRegistry({ registry_id, ...names })),

    updateAccessMode: (registry_id: string, access_mode: Registry['access_mode']) =>
      changed(registry_id, { access_mode }, api.registry.updateAccessMode({ registry_id, access_mode })),

    /** Announced by the console's dialog. */
    async updateProject(registry_id: string, project_id: string) {
      const isMoved = () => findWith(registry_id, { project_id })
      await succeeded(api.registry.updateProject({ registry_id, project_id }), isMoved)
      showInList(registry_id, { project_id })
    },

    /** Announced by the sidebar. */
    async updatePinned(registry_id: string, pinned: boolean, after_rank?: string) {
      async function isDone() {
        const registry = await read.getRegistry(registry_id, fresh())
        return registry && !!registry.ui_pinned === pinned && { registry }
      }
      await topic.unlessLeft(api.registry.updatePinned({ registry_id, pinned, after_rank })).catch(unlessDone(isDone))
      showInList(registry_id, { ui_pinned: pinned })
    },

    deleteRegistry(registry_id: string) {
      const isGone = () =>
        api.registry.getRegistry({ registry_id }, fresh()).then(
          () => false,
          (failure) => isRefusal(failure, 'REGISTRY_NOT_FOUND'),
        )
      return announced(registry_id, succeeded(api.registry.deleteRegistry({ registry_id }), isGone), 'remove')
    },

    deleteRepository(registry_id: string, repository: string) {
      const isGone = async () => lacks(await read.listRepositories(registry_id, named(repository), fresh()), repository)
      return announced(registry_id, succeeded(api.repository.deleteRepository({ registry_id, repository }), isGone))
    },

    deleteTag(registry_id: string, repository: string, tag: string) {
      const isGone = async () => lacks(await read.listTags(registry_id, repository, named(tag), fresh()), tag)
      return announced(registry_id, succeeded(api.repository.deleteTag({ registry_id, repository, tag }), isGone))
    },

    /** The secret goes to the caller and nowhere else; with a lost reply it is lost too. */
    createToken(request: CreateTokenRequest) {
      return announced(request.registry_id, accept(api.token.createToken(request), 'created_token', unexplained))
    },

    deleteToken(registry_id: string, token_id: string) {
      const isGone = async () => !(await read.listTokens(registry_id, fresh())).some(({ id }) => id === token_id)
      return announced(registry_id, succeeded(api.token.deleteToken({ registry_id, token_id }), isGone))
    },
  }
}

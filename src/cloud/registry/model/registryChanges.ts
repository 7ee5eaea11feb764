import { useGlobalEvents } from '@/core/async/buses'
import { createOnce, isUnanswered, unlessDone } from '@/core/errors/lostReply'
import { isRefusal } from '@/core/errors/refusals'
import { equals } from '@/core/listLanguage'
import { freshReadOptions } from '@/core/transport/requestPresets'
import type {
  CreateRegistryRequest,
  CreateTokenRequest,
  Registry,
  SuccessReply,
} from '@/service-definitions/registry.v1'
import type { Topic } from '@/session/topicStore'
import { resultOf, type RegistryApi } from './registryApi'
import { registryReads } from './registryReads'

const fresh = () => ({ ...freshReadOptions(), share: false })

/** Each throws what is refused, asks after a lost reply, and is announced on the bus. */
export function registryChanges(api: RegistryApi, topic: Topic) {
  const read = registryReads(api)
  const bus = useGlobalEvents()

  async function announced<Reply>(id: string, sent: Promise<Reply>, change: 'update' | 'remove' = 'update') {
    try {
      const reply = await topic.unlessLeft(sent)
      bus.emit(`registry.${change}`, { id })
      return reply
    } catch (error) {
      // What the screen shows may be out of date.
      if (isRefusal(error, 'REGISTRY_NOT_FOUND')) bus.emit('registry.remove', { id })
      else if (isRefusal(error) || isUnanswered(error)) bus.emit('registry.update', { id })
      throw error
    }
  }

  const succeeded = (sent: Promise<SuccessReply>, isDone: () => Promise<unknown>) =>
    topic
      .unlessLeft(sent)
      .then(({ success }): unknown => resultOf(success?.success))
      .catch(unlessDone(isDone))

  async function findWith(id: string, facts: Partial<Registry>) {
    const registry = await read.getRegistry(id, fresh())
    return (
      Object.entries(facts).every(([name, value]) => (registry?.[name as keyof Registry] ?? '') === value) && registry
    )
  }

  function changed(id: string, facts: Partial<Registry>, sent: Promise<{ registry?: Registry }>) {
    const registry = topic.unlessLeft(sent).then((reply) => resultOf(reply.registry))
    return announced(id, registry.catch(unlessDone(() => findWith(id, facts))))
  }

  /** The service compares names without regard to case. */
  const named = (name: string) => ({ filter: equals('name', name) })
  const lacks = ({ items }: { items: { name: string }[] }, name: string) => !items.some((item) => item.name === name)

  return {
    /** The sender of one form's order. */
    registryOrder() {
      const send = createOnce({
        create: async (request: CreateRegistryRequest) =>
          resultOf((await api.registry.createRegistry(request)).registry),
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
    updateProject: (registry_id: string, project_id: string) =>
      succeeded(api.registry.updateProject({ registry_id, project_id }), () => findWith(registry_id, { project_id })),

    deleteRegistry(registry_id: string) {
      const isGone = async () => !(await read.getRegistry(registry_id, fresh()))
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
      const created = api.token.createToken(request).then(({ created_token }) => resultOf(created_token))
      return announced(request.registry_id, created)
    },

    deleteToken(registry_id: string, token_id: string) {
      const isGone = async () => !(await read.listTokens(registry_id, fresh())).some(({ id }) => id === token_id)
      return announced(registry_id, succeeded(api.token.deleteToken({ registry_id, token_id }), isGone))
    },
  }
}

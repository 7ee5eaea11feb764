import { defineStore } from 'pinia'
import { ref, type Ref } from 'vue'
import { createPolling, type Polling, type PollingOptions } from '@/core/async/polling'
import { createResource, type Resource, type ResourceOptions } from '@/core/changes/resource'
import { createAbortError } from '@/core/errors/errors'
import { useTabStore } from '@/core/storage/tabs'
import { AuthEvent, useAuthStore } from './auth'

export interface Topic {
  /** What the back end keeps: loaded, changed and edited through it, and in step with the other tabs. */
  resource<Data, Key = void>(options: ResourceOptions<Data, Key>): Resource<Data, Key>
  /** Polling that goes on whichever page is open. What serves one screen is that screen's `usePolling`. */
  polling<Reply>(options: PollingOptions<Reply>): Polling
  /**
   * For several steps outside a resource, or a kept reply: when the customer has left meanwhile, nothing behind its `await`
   * runs. A single request needs none of this: the transport drops its reply by itself.
   */
  unlessLeft<Reply>(request: Promise<Reply>): Promise<Reply>
  /** For saves that belong to no resource: they run one after the other, and none once the customer has left. */
  queue(): <Result>(save: () => Promise<Result>) => Promise<Result>
  /** A piece of state that returns to this value when the customer leaves. */
  state<T>(create: () => T): Ref<T>
  /** For what is none of these, such as subscriptions. */
  onReset(listener: () => void): void
}

/** A sign-in counts too: a session may have ended without this tab hearing of it. The result ends the subscription. */
export const onCustomerLeft = (listener: () => void) =>
  useAuthStore().subscribe([AuthEvent.Login, AuthEvent.Logout, AuthEvent.Switch], listener)

/**
 * A store of one topic. It empties itself on sign-in, sign-out and account switch; `reset` does the same by hand.
 *
 *     export const useZoneStore = defineTopicStore('zone', (topic) => {
 *       const zone = topic.resource({
 *         empty: (): DnsRecord[] => [],
 *         read: async (options, fqdn: string) => (await service.getZone({ fqdn }, options)).record ?? [],
 *       })
 *       // A change of its own. It reloads, unless it is told how to `show` the reply.
 *       const clear = (fqdn: string) => zone.change(() => accept(service.clear({ fqdn }), 'success', refusals()))
 *       // The service takes the whole list: the screen hands over only what was edited, and that goes into the newest.
 *       const add = (record: DnsRecord) => zone.edit((newest, fqdn) => saveZone(fqdn, [...newest, record]))
 *       return { zone, clear, add }
 *     })
 *
 * A screen calls `store.zone.load(fqdn)`, reads `store.zone.data` and keeps no copy of it:
 *
 *     <ListStates :of="zone" …>
 */
export function defineTopicStore<Id extends string, Store extends object>(id: Id, setup: (topic: Topic) => Store) {
  return defineStore(id, () => {
    const resets: (() => void)[] = []
    let resetCount = 0
    let resourceCount = 0
    const topic: Topic = {
      resource(options) {
        const tabs = useTabStore()
        const name = `${id}.changed.${resourceCount++}`
        const resource = createResource(options, () => tabs.syncEvent({ name }))
        tabs.subscribe(name, resource.refresh)
        tabs.subscribeAsMaster(name, resource.refresh) // the customer may have come here while the change was on its way
        resets.push(resource.reset)
        return resource
      },
      polling(options) {
        const polling = createPolling(options)
        resets.push(polling.stop)
        return polling
      },
      unlessLeft(request) {
        const before = resetCount
        return request.finally(() => {
          if (resetCount !== before) throw createAbortError()
        })
      },
      queue() {
        let last: Promise<unknown> = Promise.resolve()
        resets.push(() => (last = Promise.resolve()))
        return (save) => {
          const saved = topic.unlessLeft(last).then(save)
          last = saved.catch(() => {})
          return saved
        }
      },
      state(create) {
        const value = ref(create()) as Ref
        resets.push(() => (value.value = create()))
        return value
      },
      onReset: (listener) => void resets.push(listener),
    }
    const store = setup(topic)
    function reset() {
      resetCount++
      resets.forEach((restore) => restore())
    }
    onCustomerLeft(reset)
    return { ...store, reset }
  })
}

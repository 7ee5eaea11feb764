import { defineStore } from 'pinia'
import { ref, type Ref } from 'vue'
import { latest } from '@/core/async/latest'
import { AuthEvent, useAuthStore } from './auth'

interface Topic {
  /** A piece of state that returns to this value when the customer leaves. */
  state<T>(create: () => T): Ref<T>
  /**
   * A loader: of several running at once only the newest may apply its answer, and none that began before the customer
   * left. It ends when its own request has ended, and fails with it.
   */
  loader<Args extends unknown[], Reply>(
    ask: (...args: Args) => Promise<Reply>,
    apply: (reply: Reply, ...args: Args) => void,
  ): (...args: Args) => Promise<void>
  /** For what is neither: timers, running flags, subscriptions. */
  onReset(listener: () => void): void
}

/** A store of one topic. It empties itself on sign-out and account switch; `reset` does the same by hand. */
export function defineTopicStore<Id extends string, Store extends object>(id: Id, setup: (topic: Topic) => Store) {
  return defineStore(id, () => {
    const resets: (() => void)[] = []
    const topic: Topic = {
      state(create) {
        const value = ref(create()) as Ref
        resets.push(() => (value.value = create()))
        return value
      },
      loader(ask, apply) {
        const requests = latest()
        resets.push(requests.drop)
        return async (...args) => {
          const isNewest = requests.begin()
          const reply = await ask(...args)
          if (isNewest()) apply(reply, ...args)
        }
      },
      onReset: (listener) => void resets.push(listener),
    }
    const store = setup(topic)
    const reset = () => resets.forEach((restore) => restore())
    useAuthStore().subscribe([AuthEvent.Logout, AuthEvent.Switch], reset)
    return { ...store, reset }
  })
}

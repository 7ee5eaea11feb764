/** Runs before each file of unit tests. */
import { BroadcastChannel, MessageChannel } from 'node:worker_threads'
import type { Window as HappyWindow } from 'happy-dom'

// The light contexts in which the tests run lack them.
globalThis.BroadcastChannel ??= BroadcastChannel as never
globalThis.MessageChannel ??= MessageChannel as never

// No unit test opens a socket: what it has not answered itself fails as it would without a network.
const { happyDOM } = globalThis as unknown as Partial<HappyWindow>
if (happyDOM)
  happyDOM.settings.fetch.interceptor = {
    beforeAsyncRequest: ({ request }) => Promise.reject(new TypeError(`Failed to fetch ${request.url}`)),
  }

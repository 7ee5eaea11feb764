import { computed, onScopeDispose, reactive, ref, watch, type Ref } from 'vue'
import { latest } from '@/core/async/latest'
import { GlobalErrorHandler } from '@/core/errors/errorHandler'
import { IMAP_HOSTS } from '@/service-definitions/mailProtected.v1'
import { isEmail } from '@/uikit/fields/validators'
import { providerOf, type ImapProvider } from './imapProviders'

const IMAP_SERVER_LOOKUP_DELAY = 300

/**
 * The server of an outside address: looked up while it is typed, unless the customer then says otherwise. The address's
 * password goes to `host`, so nothing that was found for an earlier address may stay in it.
 */
export function useImapServer(address: Ref<string>, findServer: (address: string) => Promise<string>) {
  const provider = ref<ImapProvider>('yandex')
  const otherHost = ref('')
  let isHostLookedUp = false

  const lookups = latest()
  let timer: ReturnType<typeof setTimeout> | undefined
  let running: Promise<void> | undefined

  function cancel() {
    clearTimeout(timer)
    timer = running = undefined
    lookups.drop()
  }
  onScopeDispose(cancel)

  async function lookUp() {
    if (!isEmail(address.value)) return
    const isNewest = lookups.begin()
    const found = await findServer(address.value).catch(GlobalErrorHandler.handleIfThrowable)
    if (!isNewest()) return
    provider.value = providerOf(found ?? '')
    if (!found || provider.value !== 'other') return
    otherHost.value = found
    isHostLookedUp = true
  }

  function start() {
    cancel()
    running = lookUp()
  }

  watch(
    address,
    () => {
      cancel()
      if (isHostLookedUp) otherHost.value = ''
      isHostLookedUp = false
      timer = setTimeout(start, IMAP_SERVER_LOOKUP_DELAY)
    },
    { flush: 'sync' },
  )

  return reactive({
    provider: computed({
      get: () => provider.value,
      set(chosen) {
        cancel()
        provider.value = chosen
      },
    }),
    /** The typed host. It counts while the provider is "other". */
    otherHost: computed({
      get: () => otherHost.value,
      set(typed) {
        cancel()
        isHostLookedUp = false
        otherHost.value = typed
      },
    }),
    host: computed(() => (provider.value === 'other' ? otherHost.value.trim() : IMAP_HOSTS[provider.value])),
    /** Ends when `host` belongs to the address as it stands now. */
    async settle() {
      let awaited
      while (timer || awaited !== running) {
        if (timer) start()
        await (awaited = running)
      }
    },
  })
}

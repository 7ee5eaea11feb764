import { computed, watch } from 'vue'
import { forever, getStorageItem, removeStorageItem, setStorageItem } from '@/core/storage/storage'
import { useCustomerStore } from '@/session/customer'
import { useCustomerNotificationStore } from '@/session/notices'
import { usePasskeyStore, useTwofaStore } from '@/session/protection'
import { defineTopicStore } from '@/session/topicStore'
import { useWebAuthn } from '@/session/webAuthn'

const notice = 'settings-security-badges'
const namespace = 'settingsSecurityBanner'
const loadedKey = 'isDataLoaded'

/** Whether the panel urges the account's owner to add a second factor or a passkey. */
export const useSettingsSecurityBannerStore = defineTopicStore('settingsSecurityBanner', (topic) => {
  const { customer } = useCustomerStore()
  const notices = useCustomerNotificationStore()
  const twofaStore = useTwofaStore()
  const passkeyStore = usePasskeyStore()
  const { isSupported, supportsWebAuthn } = useWebAuthn()

  const isEligible = computed(() => customer.isMasterLogin() && !customer.isFreeHosting() && notices.isEnabled(notice))
  const lacksTwofa = computed(() => !twofaStore.methods.some(({ enabled }) => enabled))
  const lacksPasskey = computed(() => isSupported.value && !passkeyStore.passkeys.length)

  watch([() => twofaStore.methods, () => passkeyStore.passkeys], async () => {
    await supportsWebAuthn() // a phone that has not answered yet is not one without passkeys
    if (!lacksTwofa.value && !lacksPasskey.value) await notices.disable(notice)
  })

  const isDataLoaded = topic.state<boolean | undefined>(() => undefined)
  topic.onReset(() => removeStorageItem(loadedKey, namespace))

  /** Loads once after each sign-in. If it fails, the security page asks again. */
  async function loadData() {
    isDataLoaded.value ??= Boolean(await getStorageItem(loadedKey, namespace))
    if (isDataLoaded.value || !isEligible.value) return
    const loads = [twofaStore.loadMethods(), supportsWebAuthn().then(async (can) => can && passkeyStore.loadPasskeys())]
    await topic.unlessLeft(Promise.allSettled(loads))
    isDataLoaded.value = true
    setStorageItem(loadedKey, true, namespace, { lifetime: forever })
  }

  return {
    isTwofaBadgeVisible: computed(() => isEligible.value && lacksTwofa.value),
    isPasskeyBadgeVisible: computed(() => isEligible.value && lacksPasskey.value),
    loadData,
  }
})

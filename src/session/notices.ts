import { computed, ref, watch } from 'vue'
import { defineStore } from 'pinia'
import { dayMs } from '@/core/constants'
import { deleteCookie, readAllCookies, readCookie, writeCookie } from '@/core/storage/cookies'
import { useCustomerStore } from './customer'

interface DisabledNotification {
  name: string
  /** In ms since the epoch. */
  expires: number
}

const prefix = '--zorun-disabled-notifications-'
const isInForce = ({ expires }: DisabledNotification) => expires >= Date.now()

/** Notices that the customer has switched off in this browser, each for a number of days. */
export const useCustomerNotificationStore = defineStore('customerNotification', () => {
  const { customer } = useCustomerStore()
  const entries = ref<DisabledNotification[]>([])
  const names = computed(() => new Set(entries.value.map(({ name }) => name)))

  /** One browser keeps the answers of one customer: those of the others go. */
  function ownCookie() {
    const own = prefix + customer.getId()
    for (const name of readAllCookies().keys()) if (name.startsWith(prefix) && name !== own) void deleteCookie(name)
    return own
  }

  async function load(id: number) {
    const stored = id ? await readCookie<DisabledNotification[]>(ownCookie(), 365) : []
    if (id === customer.getId()) entries.value = Array.isArray(stored) ? stored.filter(isInForce) : []
  }
  watch(() => customer.getId(), load, { immediate: true })

  async function save(others: DisabledNotification[]) {
    entries.value = others.filter(isInForce)
    if (customer.getId()) await writeCookie(ownCookie(), entries.value, 365)
  }
  const without = (name: string) => entries.value.filter((entry) => entry.name !== name)

  return {
    isEnabled: (name: string) => !names.value.has(name),
    disabledNotifications: computed(() => [...names.value]),
    /** `expires`: after how many days it may show again. */
    disable: (name: string, { expires = 90 } = {}) =>
      save([...without(name), { name, expires: Date.now() + expires * dayMs }]),
    enable: (name: string) => save(without(name)),
  }
})

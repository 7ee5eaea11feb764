import { onScopeDispose, watch } from 'vue'
import { useRequestQueue } from '@/core/async/requestQueue'
import { t } from '@/core/text/i18n'
import { forever, getStorageItem, setStorageItem } from '@/core/storage/storage'
import { useCustomerStore } from '@/session/customer'
import { desktopNotification, faviconChange, playSound } from '@/uikit/feedback/signals'
import { openDoor, type Ticket } from '../sections/doors'
import { useUnreadTickets } from './useUnreadTickets'

const key = 'helpdeskPosts'
const storage = 'notifications'

/** Tells of new answers from support while the customer looks elsewhere: the page's icon, a desktop notice, a sound. */
export function useTicketNotices() {
  const customerStore = useCustomerStore()
  const unread = useUnreadTickets()

  watch(
    () => customerStore.customer.getId(), // after an account switch the tickets are another customer's
    (id) => {
      if (!id) return
      openDoor('tickets')
        .then((tickets) => tickets.ensureTicketList())
        .catch(() => {}) // the badge stays away; the support section itself reports what went wrong
    },
    { immediate: true },
  )

  async function announce(tickets: readonly Ticket[]) {
    const { mode, sound } = customerStore.customer.getNotifySettings()
    // None may mean that the list hasn't loaded yet: if that were stored, the loaded list would be told of all over again.
    if (mode !== 'ask' || !document.hidden || !tickets.length) return
    const stored = await getStorageItem<unknown>(key, storage)
    const announced = Array.isArray(stored) ? stored : []
    const newest = tickets.flatMap(({ id, post }) => {
      const last = post?.at(-1)?.id
      return id && last ? [{ id, last }] : []
    })
    for (const { id, last } of newest) {
      if (announced.includes(last)) continue
      void desktopNotification({
        id: Number(last),
        title: t('Помощь и поддержка'),
        body: t('На тикет {0} поступил ответ', [id]),
        url: `/support/${id}`,
      })
      if (sound) void playSound()
    }
    setStorageItem(
      key,
      newest.map(({ last }) => last),
      storage,
      { lifetime: forever },
    )
  }

  // One after the other: two quick changes must not announce the same answer twice.
  const { addRequest } = useRequestQueue()
  watch(
    unread,
    (tickets) => {
      faviconChange(tickets.length ? 'unread' : 'default')
      addRequest(() => announce(tickets)).catch(() => {})
    },
    { deep: true },
  )
  onScopeDispose(() => faviconChange('default'))
}

import { watch } from 'vue'
import { useRoute, useRouter } from 'vue-router'
import { t } from '@/core/text/i18n'
import { showNotification } from '@/uikit/feedback/notifications'

/** How a confirmation through the state identity service has ended: the query parameter `esia_status`. */
export const EsiaStatus = { Success: 'success', Expired: 'expired' } as const

/** A flow ends while the section is open; an address that is opened with the parameter proves nothing. */
export function useEsiaStatus(reload: () => Promise<unknown>) {
  const route = useRoute()
  const router = useRouter()
  watch(
    () => route.query.esia_status,
    async (status) => {
      if (!status) return
      await router.replace({ query: { ...route.query, esia_status: undefined }, hash: route.hash })
      if (status === EsiaStatus.Success)
        showNotification({
          type: 'success',
          message: t('Подтверждение администратора через Госуслуги успешно пройдено'),
        })
      if (status === EsiaStatus.Expired)
        showNotification({ type: 'warning', message: t('Срок подтверждения администратора истек. Повторите попытку.') })
      await reload()
    },
  )
}

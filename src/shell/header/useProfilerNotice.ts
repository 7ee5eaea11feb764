import { h, watch } from 'vue'
import { webAddress } from '@/core/links/addresses'
import { t } from '@/core/text/i18n'
import { useCustomerStore } from '@/session/customer'
import { useNotifications } from '@/uikit/feedback/notifications'
import { openWindowFor } from '@/uikit/browser/windows'
import ZorunIcon from '@/uikit/pictures/ZorunIcon.vue'
import { useDoor } from '../sections/doors'

const noticeKey = 'shouldShowTilvoGuiNotice'

/** The site profiler's interface takes minutes to install; the customer learns of its end wherever he is by then. */
export function useProfilerNotice() {
  const customerStore = useCustomerStore()
  const { showNotification, hasNotification } = useNotifications()
  const sites = useDoor('sites')
  const isDue = () => Boolean(customerStore.customer.getUserNotice()[noticeKey])

  watch(
    [sites, isDue],
    () => {
      if (sites.value && isDue()) sites.value.startProfilerGuiWatch()
    },
    { immediate: true },
  )

  let isHandled = false
  let readyToast = ''
  watch(
    () => sites.value?.profilerGuiStage,
    (stage) => {
      if (stage?.installing) isHandled = false
      if (!(stage?.completed || stage?.error) || isHandled || !isDue()) return
      isHandled = true
      customerStore.ignoreNotice(noticeKey, true, { reload: true }).catch(() => {})
      if (stage.error)
        return showNotification({
          type: 'error',
          message: t('При установке интерфейса профилировщика произошла ошибка, попробуйте переустановить интерфейс'),
        })
      if (hasNotification(readyToast)) return
      readyToast = showNotification({
        type: 'eternal-success',
        header: t('Интерфейс готов'),
        title: `${t('Сайты')} — ${t('Профилировщик')}`,
        icon: () => h(ZorunIcon, { name: 'topSpeed-16-outlined', width: 16, height: 16 }),
        message: t('Перейти к результатам'),
        onNotificationClick() {
          const link = webAddress(customerStore.customer.getTilvoGuiLink())
          if (link) void openWindowFor(async () => ({ address: link }))
        },
      })
    },
  )
}

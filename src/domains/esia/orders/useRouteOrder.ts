import { shallowRef, watch } from 'vue'
import { useRoute, useRouter } from 'vue-router'
import { t } from '@/core/text/i18n'
import type { ChangeAdministratorOrder } from '@/service-definitions/vinta.v1'
import { useSectionBack } from '@/shell/frame/sectionBack'
import { showNotification } from '@/uikit/feedback/notifications'
import { useDomainStore } from '../../domainStore'
import { ordersTab } from '../flows'

/** The order that the address names, as it was when the page opened. Absent while the orders could not be loaded. */
export function useRouteOrder() {
  const router = useRouter()
  const id = Number(useRoute().params.orderId)
  const { changeOrderList } = useDomainStore()
  const order = shallowRef<ChangeAdministratorOrder>()

  const leave = () => router.replace(ordersTab)
  function leaveAsNotFound() {
    showNotification({ type: 'warning', message: t('Заявка не найдена.') })
    return leave()
  }
  useSectionBack(() => router.push(ordersTab))

  watch(
    () => changeOrderList.isLoaded,
    (isLoaded) => {
      if (!isLoaded) return
      order.value = changeOrderList.data.find((known) => known.id === id)
      if (!order.value) void leaveAsNotFound()
    },
    { immediate: true },
  )

  return { order, changeOrderList, leave, leaveAsNotFound }
}

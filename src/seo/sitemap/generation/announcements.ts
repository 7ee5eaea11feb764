/*
 * Announces the end of a sitemap order with a toast while the user is elsewhere in the panel. One
 * listener receives the events, fetches the order by its id and passes it to `announceEnd`, which
 * goes by the status of the fetched order and not by the event's name. A click on the toast leads
 * to the finished order or back to the form.
 */
import { h } from 'vue'
import type { RouteLocationRaw, Router } from 'vue-router'
import { toShownName } from '@/core/text/domainNames'
import { escapeHtml } from '@/core/text/html'
import { t } from '@/core/text/i18n'
import { warnOfFailure } from '@/seo'
import type { Order } from '@/service-definitions/sitemapProtected.v1'
import { useEmitter } from '@/shell/emitter'
import { showNotification } from '@/uikit/feedback/notifications'
import ZorunIcon from '@/uikit/pictures/ZorunIcon.vue'
import { historyPath, rootPath } from '../paths'
import { useSitemapStore } from '../sitemapStore'

/** The toast outlives the section, so its click only navigates. */
export function announceEnd({ id, status, ...order }: Order, router: Router) {
  const domain = toShownName(order.domain ?? '')
  // The query is read at the click, not when the toast appears, so whatever the address holds by
  // then is kept.
  const to = (path: string, query: object): RouteLocationRaw => ({
    path,
    query: { ...router.currentRoute.value.query, ...query },
  })
  // The message is inserted as HTML, hence the escaping of the domain, which comes from the order.
  const show = (type: 'eternal-info' | 'eternal-warning', header: string, link: string, go: () => Promise<unknown>) =>
    showNotification({
      type,
      header,
      title: t('Сервисы — Генератор карт сайтов'),
      icon: () => h(ZorunIcon, { name: 'viewGrid-16-outlined', width: 16, height: 16 }),
      message: `${escapeHtml(domain)}<br><a>${link}</a>`,
      trustedHtml: true,
      onNotificationClick: () => void go().catch(warnOfFailure),
    })

  if (status === 'COMPLETED')
    show('eternal-info', t('Карта сайта создана'), t('Перейти к загрузке'), () =>
      router.push(to(historyPath, { orderId: id })),
    )
  // An undefined value removes `create` from the address, while `domain` is set to the failed one.
  if (status === 'ERROR')
    show('eternal-warning', t('Не удалось создать карту сайта'), t('Повторить'), () =>
      router.replace(to(rootPath, { domain, create: undefined })),
    )
}

const endings = ['sitemap.order.completed', 'sitemap.order.failed', 'sitemap.order.limited']
/**
 * Kept by the module and never reset, so repeated calls do not add listeners and double the
 * toasts.
 */
let isListening = false

/** From the first visit on, for as long as the panel runs. Inside the section the polls tell of an end. */
export function listenForEndedOrders(router: Router) {
  if (isListening) return
  isListening = true
  const store = useSitemapStore()
  useEmitter().on(({ name, payload }) => {
    if (!endings.includes(name) || router.currentRoute.value.path.startsWith(rootPath)) return
    const id = (payload as { order_id?: string } | null)?.order_id
    // `warnOfFailure` handles a failed fetch only; an error thrown while announcing would not
    // reach it.
    if (id) store.fetchOrder(String(id)).then((order) => order && announceEnd(order, router), warnOfFailure)
  }, false)
}

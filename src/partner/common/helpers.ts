import { useRoute, useRouter } from 'vue-router'
import { parseAddress } from '@/core/links/addresses'
import { t } from '@/core/text/i18n'

export const clientPath = (login: string) => `/partners/clients/transactions/${encodeURIComponent(login)}`

/** For an address that strangers have given: only one that is a whole http(s) address by itself becomes a link. */
export function outsideLink(address: string) {
  const url = parseAddress(address)
  if (url?.protocol === 'http:' || url?.protocol === 'https:')
    return { href: url.href, target: '_blank', rel: 'noopener noreferrer' }
}

export function useBackToPartnership() {
  const [route, router] = [useRoute(), useRouter()]
  return () => router.push({ path: '/partnership', query: route.query })
}

export const programDescription = () =>
  t(
    'Управляйте привлеченными клиентами по партнерской программе в Панели управления Zorun. Отслеживайте реферальные статистики и анализируйте эффективность сотрудничества.',
  )

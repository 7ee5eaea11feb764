import type { SortEntry } from '@/cloud/console'
import { currentLocale, t } from '@/core/text/i18n'
import type { Balancer } from '@/service-definitions/lb.v1'
import type { ListSort } from '@/uikit/lists/useList'
import { isManaged } from '../model/balancer'

export const getBalancerSorts = (): SortEntry[] =>
  Object.entries({
    name: t('По имени'),
    resources: t('По ресурсам'),
    type: t('По типу'),
    kubernetes: t('Балансировщики Kubernetes'),
  }).map(([value, title]) => ({ value, asc: title, desc: title }))

const healthyShare = ({ resources_healthy = 0, resources_total }: Balancer) =>
  resources_healthy / (resources_total || 1)

export function sortBalancers(balancers: Balancer[], { key, order }: ListSort) {
  const direction = order === 'desc' ? -1 : 1
  const { compare } = new Intl.Collator(currentLocale())
  const byName = (a: Balancer, b: Balancer) => compare(a.name ?? '', b.name ?? '')
  return balancers.toSorted((a, b) => {
    if (key === 'resources') return direction * (healthyShare(b) - healthyShare(a))
    if (key === 'kubernetes') return direction * (Number(isManaged(b)) - Number(isManaged(a))) || byName(a, b)
    return direction * (key === 'type' ? compare(a.type ?? '', b.type ?? '') : byName(a, b))
  })
}

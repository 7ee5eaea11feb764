/*
 * Sorts registries in memory by size, status or creation time, and by name for any other key. The
 * given array stays unchanged.
 */
import { currentLocale } from '@/core/text/i18n'
import type { Registry } from '@/service-definitions/registry.v1'
import type { ListSort } from '@/uikit/lists/useList'

/**
 * The position is the rank: 0, 1, 2. A missing or other status gets -1 and so comes first in
 * ascending order.
 */
const statusRank = ({ status = 'STATUS_UNSPECIFIED' }: Registry) => ['ACTIVE', 'ERROR', 'BLOCKED'].indexOf(status)

export function sortRegistries(registries: Registry[], { key, order }: ListSort) {
  function compare(a: Registry, b: Registry) {
    if (key === 'used_bytes') return (Number(a.used_bytes) || 0) - (Number(b.used_bytes) || 0)
    if (key === 'status') return statusRank(a) - statusRank(b)
    const field = key === 'created_at' ? key : 'name'
    return (a[field] ?? '').localeCompare(b[field] ?? '', currentLocale())
  }
  // Descending order swaps the arguments instead of reversing the result, so equal registries keep
  // their given order both ways.
  return [...registries].sort((a, b) => (order === 'desc' ? compare(b, a) : compare(a, b)))
}

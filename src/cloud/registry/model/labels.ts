/** The words for what the records hold. */
import type { CloudStatusBadge, SortEntry } from '@/cloud/console'
import { formatDate } from '@/core/text/dates'
import { t } from '@/core/text/i18n'
import type { AccessMode, ArtifactType, Registry, Token, TokenRole } from '@/service-definitions/registry.v1'

/**
 * A missing moment gives the dash, and so does an empty result of `formatDate`.
 */
export const formatDay = (moment?: string) => (moment && formatDate(moment, 'dd.MM.yyyy')) || '—'
/**
 * The count comes as text; a missing or unreadable one is shown as 0. The three forms are the
 * Russian ones for 1, 2 and 5.
 */
export const tagCountText = (count?: string) => t('{n} тег|{n} тега|{n} тегов', Number(count) || 0)

/**
 * A missing status, or one not named here, gets a muted dash, so an unfamiliar value still yields
 * a complete badge.
 */
export function getRegistryStatus({ status }: Registry): CloudStatusBadge {
  const badge = (text: string, color: string, progressColor: string) => ({
    text,
    color,
    progressColor,
    animation: false,
  })
  if (status === 'ACTIVE') return badge(t('Запущен'), 'text-success', 'success')
  if (status === 'BLOCKED') return badge(t('Заблокирован'), 'text-error', 'error')
  return status === 'ERROR' ? badge(t('Ошибка'), 'text-error', 'error') : badge('—', 'text-muted', 'secondary')
}

export function getTokenStatus({ status }: Token) {
  if (status === 'ACTIVE') return { text: t('Активен'), color: 'text-success' }
  return status === 'EXPIRED' ? { text: t('Истёк'), color: 'text-error' } : { text: '—', color: 'text-muted' }
}

/**
 * The order is part of the contract: `getAccessMode` picks by position, private at 0 and public at
 * 1. It is a function so that the texts are made at each call.
 */
export const getAccessModes = (): { value: AccessMode; icon: string; label: string; tooltip: string }[] => [
  {
    value: 'PRIVATE',
    icon: 'lock-16-outlined',
    label: t('Приватный'),
    tooltip: t('Скачивать и загружать образы можно только по токену.'),
  },
  {
    value: 'PUBLIC',
    icon: 'globe-16-outlined',
    label: t('Публичный'),
    tooltip: t('Скачивать образы может кто угодно без токена. Загружать — только по токену.'),
  },
]
/**
 * Whatever isn't `PUBLIC`, a missing mode included, is shown as private.
 */
export const getAccessMode = (mode?: AccessMode) => getAccessModes()[mode === 'PUBLIC' ? 1 : 0]

export const getTokenRoles = (): { value: TokenRole; label: string; description: string }[] => [
  { value: 'READ', label: t('Чтение'), description: t('только pull') },
  { value: 'WRITE', label: t('Запись'), description: t('только push') },
  { value: 'READ_WRITE', label: t('Чтение и запись{#role}'), description: t('pull и push') },
]
/**
 * A missing or unspecified role is shown as `READ`. A role absent from the list gives undefined,
 * which callers must handle.
 */
export const getTokenRole = (role?: TokenRole) =>
  getTokenRoles().find(({ value }) => value === (!role || role === 'ROLE_UNSPECIFIED' ? 'READ' : role))

/**
 * Other types, and a missing one, fall back to the general artifact text.
 */
export function getArtifactType(type?: ArtifactType) {
  if (type === 'CONTAINER_IMAGE') return { icon: 'docker-12-filled', text: t('Образ контейнера') }
  if (type === 'HELM_CHART') return { icon: 'helm-12-outlined', text: t('Helm-чарт') }
  return { icon: 'document-16-outlined', text: t('OCI-артефакт') }
}

const byName = (): SortEntry => ({ value: 'name', asc: t('По имени (А–Я)'), desc: t('По имени (Я–А)') })
/**
 * `orders` offers descending before ascending, and the parameters follow that order: `desc` comes
 * before `asc`, unlike in the object. Both are plain strings, so the type checker won't notice a
 * swap.
 */
const largestFirst = (value: string, desc: string, asc: string): SortEntry => ({
  value,
  asc,
  desc,
  orders: ['desc', 'asc'],
})
/**
 * The key is a parameter because repositories and tags keep the moment of the push under different
 * names.
 */
const byPush = (key: string) => largestFirst(key, t('Дата push (сначала новые)'), t('Дата push (сначала старые)'))

export const getRepositorySorts = () => [byName(), byPush('last_pushed_at')]
export const getTagSorts = () => [byName(), byPush('pushed_at')]
export const getTokenSorts = () => [
  byName(),
  largestFirst('last_used_at', t('Недавнее использование'), t('Давно использованные')),
]
/**
 * The values are keys that `sortRegistries` tells apart. Its ranks must agree with the status
 * texts: ascending puts running (0) before failed (1) and blocked (2), and descending starts with
 * the blocked ones.
 */
export const getRegistrySorts = (): SortEntry[] => [
  byName(),
  largestFirst('created_at', t('Дата создания (сначала новые)'), t('Дата создания (сначала старые)')),
  largestFirst('used_bytes', t('Объём (сначала большие)'), t('Объём (сначала небольшие)')),
  { value: 'status', asc: t('Статус (сначала запущенные)'), desc: t('Статус (сначала заблокированные)') },
]

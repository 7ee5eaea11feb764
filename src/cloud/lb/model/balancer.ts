/** What the screens say of a balancer. */
import { t } from '@/core/text/i18n'
import type { AccessType, Balancer, TargetGroup } from '@/service-definitions/lb.v1'

/** A balancer as its own pages hold it. */
export interface OpenBalancer extends Balancer {
  target_group: TargetGroup[]
}

export const balancerEvents = { busTopic: 'lb', livePrefix: 'cloud.lb.' } as const

export const isManaged = ({ source }: Balancer) => source === 'KUBERNETES'
export const badgeOf = (balancer: Balancer) => (isManaged(balancer) ? '/assets/logos/Addons/kuber-logo.png' : undefined)
export const balancerPicture = '/assets/img/cloud/balancer/branch.png'

export function getBalancerStatus({ status }: Balancer) {
  const badge = (text: string, color: string, animation = false) => ({ text, color, animation })
  if (status === 'CREATING') return badge(t('Создание'), 'text-warning', true)
  if (status === 'RUNNING') return badge(t('Запущен'), 'text-success')
  if (status === 'ERROR') return badge(t('Ошибка'), 'text-error')
  return status === 'DELETING' ? badge(t('Удаление{#status}'), 'text-error') : badge('—', 'text-muted')
}

export const getBalancerTypes = () =>
  [
    {
      value: 'L4',
      name: t('Сетевой'),
      description: t('Распределяет TCP-соединения по адресу и порту.'),
      disabled: false,
      goal: 'lb-create-type-l4',
    },
    {
      value: 'L7',
      name: t('Прикладной'),
      description: t('Направляет HTTP-запросы по домену и пути.'),
      disabled: true,
      goal: 'lb-create-type-l7',
    },
  ] as const

export const getBalancerAccessTypes = () =>
  [
    {
      value: 'PUBLIC',
      icon: 'globe-16-outlined',
      label: t('Публичный'),
      description: t('принимает трафик из интернета'),
      hint: '',
      goal: 'lb-create-access-public',
    },
    {
      value: 'PRIVATE',
      icon: 'privateNetwork-16-outlined',
      label: t('Приватный'),
      description: t('работает только внутри приватной сети'),
      hint: t('В группы можно добавить только серверы из приватной сети выбранного региона.'),
      goal: 'lb-create-access-private',
    },
  ] as const

export const getBalancerAccessType = (access?: AccessType) => getBalancerAccessTypes()[access === 'PRIVATE' ? 1 : 0]

/** `healthy` is absent while the targets aren't checked. */
export function getBalancerResourcesCount(total = 0, healthy?: number) {
  if (!total) return { value: '0', color: 'text-muted', tooltip: t('Ресурсов пока нет') }
  if (healthy === undefined) return { value: String(total), color: 'text-muted', tooltip: uncheckedText() }
  const color = healthy >= total ? 'text-success' : healthy ? 'text-warning' : 'text-error'
  return { value: `${healthy}/${total}`, color, tooltip: t('Отвечает ресурсов: {0} из {1}', [healthy, total]) }
}

export const uncheckedText = () => t('Проверка доступности выключена — статус ресурсов неизвестен.')

export const actionFailedText = () =>
  t('Не удалось выполнить действие. Попробуйте ещё раз или обратитесь в техническую поддержку.')

/** After a lost reply to something that would be refused as a double if it were sent again. */
export const mayBeDoneText = () =>
  t('Ответ сервера не получен, но запрос мог быть выполнен. Проверьте список, прежде чем повторять')

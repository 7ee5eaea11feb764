import { computed, toValue, type MaybeRefOrGetter } from 'vue'
import { t } from '@/core/text/i18n'
import type { Service } from '@/service-definitions/cloud.v1'
import type { VpsInfo } from '@/service-definitions/vps.v1'

const tones = {
  success: { color: 'text-success', progressColor: 'success' },
  info: { color: 'text-info', progressColor: 'primary' },
  secondary: { color: 'text-muted', progressColor: 'secondary' },
  error: { color: 'text-error', progressColor: 'error' },
  warning: { color: 'text-warning', progressColor: 'warning' },
}
type Tone = keyof typeof tones

export interface CloudStatusBadge {
  /** Something is in progress. */
  animation: boolean
  /** A class for the dot and the text. */
  color: string
  /** The theme's colour for progress indicators. */
  progressColor: string
  text: string
}

const resting = (text: string, tone: Tone): CloudStatusBadge => ({ text, ...tones[tone], animation: false })
const pulsing = (text: string, tone: Tone): CloudStatusBadge => ({ text, ...tones[tone], animation: true })

function serviceBadge({ status, restoring, network_drive }: Partial<Service>) {
  const mountStatus = network_drive?.mounted_resource?.mount_status
  if (status === 'CREATING') return pulsing(t('Создание'), 'success')
  if (restoring) return pulsing(t('Восстановление'), 'info')
  if (mountStatus === 'MOUNTING') return pulsing(t('Подключение диска'), 'info')
  if (mountStatus === 'UNMOUNTING') return pulsing(t('Отключение диска'), 'info')
  if (status === 'SUSPENDED') return resting(t('Приостановлен'), 'secondary')
  return commonBadge(status)
}

function serverBadge({ status, rescue_mode, restoring, unarchiving, archived }: Partial<VpsInfo>) {
  if (rescue_mode && status === 'RUNNING') return resting(t('Rescue-режим'), 'warning')
  if (restoring) return pulsing(t('Восстановление'), 'info')
  if (unarchiving) return pulsing(t('Разархивирование'), 'success')
  if (archived) return resting(t('В архиве'), 'secondary')
  if (status === 'CREATING') return pulsing(t('Создание'), 'success')
  if (status === 'STARTING') return pulsing(t('Сервер запускается'), 'success')
  if (status === 'STOPPING') return pulsing(t('Выключается'), 'error')
  if (status === 'REINSTALLING') return pulsing(t('Переустановка ПО'), 'info')
  return commonBadge(status)
}

function commonBadge(status?: string) {
  if (status === 'RUNNING') return resting(t('Запущен'), 'success')
  if (status === 'RESTARTING') return pulsing(t('Перезагрузка'), 'secondary')
  if (status === 'RECONFIGURING') return pulsing(t('Изменение конфигурации'), 'info')
  if (status === 'STOPPED') return resting(t('Выключен'), 'error')
  return resting('', 'secondary')
}

/** The same words for the same state, wherever a cloud service or a server is shown. `CloudCommonStatus` draws them. */
export const useCloudStatusBadge = (source: MaybeRefOrGetter<{ cloud?: Partial<Service>; vps?: Partial<VpsInfo> }>) =>
  computed(() => {
    const { cloud, vps } = toValue(source)
    return cloud ? serviceBadge(cloud) : vps ? serverBadge(vps) : commonBadge()
  })

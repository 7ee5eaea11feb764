import { expect, test } from 'vitest'
import { useCloudStatusBadge } from './useCloudStatusBadge'

const drive = (mount_status: string) => ({ status: 'RUNNING', network_drive: { mounted_resource: { mount_status } } })

test.each([
  [{ cloud: { status: 'CREATING', restoring: true } }, 'Создание', 'success', true],
  [{ cloud: drive('MOUNTING') }, 'Подключение диска', 'primary', true],
  [{ cloud: drive('MOUNTED') }, 'Запущен', 'success', false],
  [{ cloud: { status: 'STARTING' } }, '', 'secondary', false],
  [{ vps: { status: 'RUNNING', rescue_mode: true } }, 'Rescue-режим', 'warning', false],
  [{ vps: { status: 'STOPPED', rescue_mode: true } }, 'Выключен', 'error', false],
  [{ vps: { status: 'CREATING', archived: true, restoring: true } }, 'Восстановление', 'primary', true],
  [{ vps: { status: 'STOPPED', archived: true, unarchiving: true } }, 'Разархивирование', 'success', true],
  [{ vps: { status: 'STOPPING' } }, 'Выключается', 'error', true],
  [{}, '', 'secondary', false],
])('%j reads "%s"', (source, text, progressColor, animation) => {
  expect(useCloudStatusBadge(source as never).value).toMatchObject({ text, progressColor, animation })
})

import { t } from '@/core/text/i18n'
import type { ProcessField } from './processRows'

/** Without a hint a cell's tooltip is its whole text. */
export const processColumns = (): { key: ProcessField; label: string; hint?: string }[] => [
  { key: 'pid', label: 'PID', hint: t('PID — идентификатор процесса') },
  { key: 'name', label: 'COMMAND' },
  { key: 'cpu_percent', label: 'CPU', hint: t('CPU — процент используемого процессорного времени') },
  { key: 'mem_percent', label: 'MEM', hint: t('MEM — процент использования оперативной памяти') },
  { key: 'rss', label: 'RES', hint: t('RES — текущее использование оперативной памяти') },
  { key: 'time_running', label: 'TIME', hint: t('TIME — время использования процессора в секундах') },
  { key: 'nice', label: 'NI', hint: t('NICE — приоритет, выставленный командой nice. От −20 (наивысший) до 19') },
  { key: 'state', label: 'S', hint: t('S — Статус процесса. R — running, S — sleeping, Z — zombie') },
  { key: 'user', label: 'USER' },
]

/** The grid of the head and of every row. */
export const processGrid =
  'grid grid-cols-[2rem_repeat(4,minmax(0,1fr))] items-center gap-x-2 px-3 md:grid-cols-[2rem_4rem_minmax(0,1fr)_4rem_4rem_5.5rem_5.5rem_2.5rem_2rem_5.5rem]'

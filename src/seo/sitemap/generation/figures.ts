/*
 * Turns the raw counters and times of an order into the numbers and the remaining time that are
 * shown.
 */
import { t } from '@/core/text/i18n'
import { providerNow } from '@/core/transport/serverClock'
import type { Order } from '@/service-definitions/sitemapProtected.v1'

/**
 * Counters may come as strings; what is missing or not a number counts as 0.
 */
const toNumber = (value: unknown) => Number(value) || 0

/** The figures of an order's dialog. */
export function orderFigures(order: Order, now = providerNow()) {
  const { status, created_at = '', updated_at, progress } = order
  const [done, total] = [toNumber(progress?.pages_done), toNumber(progress?.pages_total)]
  const pause = toNumber(order.seconds_in_pause)

  // Once the pages are read, the speed stays as it was.
  const isReading = status === 'PENDING' || status === 'PROCESSING'
  // Without `created_at` the difference is NaN and becomes 0, so no speed is shown.
  const seconds = toNumber((isReading || !updated_at ? now : Date.parse(updated_at)) - Date.parse(created_at)) / 1000
  const elapsed = Math.floor(seconds) - pause
  const speed = elapsed > 0 ? Math.ceil(done / elapsed) : 0
  // Rounded up but held at 99, since only the status COMPLETED may show 100.
  const share = total > 0 ? Math.min(99, Math.ceil((done * 100) / total)) : 0

  return {
    done,
    total,
    speed,
    percent: status === 'COMPLETED' ? 100 : share,
    /** Absent while there is nothing to tell it by. */
    secondsLeft: speed ? (total - done) / speed : undefined,
    minutesSpent: Math.max(0, Math.ceil((Math.round(seconds) - pause) / 60)),
  }
}

export function formatTimeLeft(seconds?: number) {
  if (seconds === undefined) return `${t('Подсчет')}...`
  // 250 s become 5 minutes. Above 60 the hours are rounded to the nearest: 61 minutes read as 1
  // hour, 90 as 2.
  const minutes = Math.ceil(seconds / 60)
  if (minutes <= 1) return t('Осталось менее 1 минуты')
  if (minutes <= 60) return t('{n} минута осталась|{n} минуты осталось|{n} минут осталось', minutes)
  return t('Осталось более {n} часа|Осталось более {n} часов', Math.round(minutes / 60))
}

/**
 * Toasts: `showNotification({ type: 'success', message })`. The newest is seen at once, above the others, and the next press
 * of the same button, form or order takes it away: `useRunning` tells of presses.
 */
import { computed, shallowRef, type Component } from 'vue'
import { generateUuid } from '@/core/uuid'
import { desktopNotification, faviconChange, playSound } from './signals'

export type NotificationType =
  | 'success'
  | 'info'
  | 'warning'
  | 'error'
  | 'fatal-error'
  | 'eternal-info'
  | 'eternal-success'
  | 'eternal-warning'
  | 'eternal-error'

export interface NotificationOptions {
  message: string
  type: NotificationType
  /** Own lifetime in ms; absent or 0: the type's. */
  timeout?: number
  /** Own width in px. */
  width?: number
  /** The message is markup of our own; whatever it carries from outside is escaped already. */
  trustedHtml?: boolean
  /** Whoever misses this message may pay twice: it stands above all others until it is closed, or a form is sent. */
  isAboutMoney?: boolean
  /** Second line, first line, picture before it and what a click does: of toasts that stay ("eternal-…") only. */
  header?: string
  title?: string
  icon?: Component
  onNotificationClick?: () => void
}

export interface QueuedNotification extends NotificationOptions {
  uid: string
  /** The forms and actions that ran when it came: it goes as soon as they run again. */
  flows: Set<object>
}

/** A toast that stays until it is closed. */
export const isEternal = ({ type }: NotificationOptions) => type.startsWith('eternal-')

/** Those that are yet to be shown, and those on the screen, the newest first. */
const notificationQueue = shallowRef<readonly QueuedNotification[]>([])
const standingNotifications = shallowRef<readonly QueuedNotification[]>([])
const currentNotificationUid = computed(() => standingNotifications.value[0]?.uid)

const runs = new Set<{ flow: object }>()

function drop(isGone: (toast: QueuedNotification) => boolean) {
  for (const list of [notificationQueue, standingNotifications])
    if (list.value.length) list.value = list.value.filter((toast) => !isGone(toast))
}

/**
 * `useRunning` tells what the customer has set going: a form, an order, a switch. What it said the last time is no longer
 * true and goes. With the next form goes all but successes: who has closed a dialog, or looked elsewhere, and comes back
 * presses in a new one. The result ends the run.
 */
export function beginFlow(flow: object, isForm: boolean) {
  const isAlone = !runs.size // an order is part of the form that places it
  drop(({ flows, type }) => {
    if (isForm && type !== 'success' && (isAlone ? flows.size : flows.has(flow))) return true
    return flows.delete(flow) && !flows.size
  })
  const run = { flow }
  runs.add(run)
  return () => void setTimeout(() => runs.delete(run)) // what it throws is worded right after its end
}

export function showNotification(options: NotificationOptions) {
  const uid = generateUuid()
  const isPassing = !isEternal(options)
  const toast: QueuedNotification = {
    ...options,
    uid,
    flows: new Set(isPassing ? [...runs].map(({ flow }) => flow) : []),
  }
  // The same message again replaces the earlier one.
  if (isPassing) drop(({ type, message }) => type === options.type && message === options.message)
  notificationQueue.value = [...notificationQueue.value, toast]
  return uid
}

/** The toast to show next. Of those that stay one stands at a time. */
function shiftNotification() {
  const hasEternal = standingNotifications.value.some(isEternal)
  const next = notificationQueue.value.find((toast) => !hasEternal || !isEternal(toast))
  if (!next) return undefined
  notificationQueue.value = notificationQueue.value.filter((toast) => toast !== next)
  standingNotifications.value = [next, ...standingNotifications.value]
  return next
}

const closeNotification = (uid: string) => drop((toast) => toast.uid === uid)

const hasNotification = (uid: string) =>
  [...standingNotifications.value, ...notificationQueue.value].some((toast) => toast.uid === uid)

const resetNotifications = () => drop(() => true)

const notifications = {
  notificationQueue,
  standingNotifications,
  currentNotificationUid,
  showNotification,
  shiftNotification,
  closeNotification,
  hasNotification,
  resetNotifications,
  desktopNotification,
  playSound,
  faviconChange,
}

export const useNotifications = () => notifications

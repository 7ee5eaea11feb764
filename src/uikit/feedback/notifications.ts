import { shallowRef, type Component } from 'vue'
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
  /** Second line, first line, picture before it and what a click does: of toasts that stay ("eternal-…") only. */
  header?: string
  title?: string
  icon?: Component
  onNotificationClick?: () => void
}

export interface QueuedNotification extends NotificationOptions {
  uid: string
}

/** A toast that stays until it is closed. */
export const isEternal = ({ type }: NotificationOptions) => type.startsWith('eternal-')

const notificationQueue = shallowRef<readonly QueuedNotification[]>([])
const currentNotificationUid = shallowRef<string>()

export function showNotification(options: NotificationOptions) {
  const uid = generateUuid()
  notificationQueue.value = [...notificationQueue.value, { ...options, uid }]
  return uid
}

/** The toast to show next: what closes by itself goes first, so that a toast that stays holds back no error. */
function shiftNotification() {
  const queue = notificationQueue.value
  const next = queue.find((toast) => !isEternal(toast)) ?? queue[0]
  if (next) notificationQueue.value = queue.filter((toast) => toast !== next)
  currentNotificationUid.value = next?.uid
  return next
}

const hasNotification = (uid: string) =>
  currentNotificationUid.value === uid || notificationQueue.value.some((toast) => toast.uid === uid)

function resetNotifications() {
  notificationQueue.value = []
  currentNotificationUid.value = undefined
}

const notifications = {
  notificationQueue,
  currentNotificationUid,
  showNotification,
  shiftNotification,
  hasNotification,
  resetNotifications,
  desktopNotification,
  playSound,
  faviconChange,
}

export const useNotifications = () => notifications

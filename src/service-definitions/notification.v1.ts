/** The notification hub: Telegram, SMS beside it, and the push tokens of browsers and phones. */
import { confidential, defineService, del, get, names, post, put, repeatable, type Empty } from './defineService'

export const TelegramMode = names('DISABLED', 'ENABLED')
/**
 * Value and type share one name on purpose: an import of `TelegramMode` gives the run-time names
 * and the union of their keys together.
 */
export type TelegramMode = keyof typeof TelegramMode
/** PREFER_INSTANT_MESSENGERS: what reached a messenger is not repeated by SMS. */
export const SmsMode = names('PREFER_INSTANT_MESSENGERS', 'ALWAYS_SEND')
export type SmsMode = keyof typeof SmsMode

/**
 * The calls that change Telegram settings answer with this same type, so a caller can update what
 * it shows from the answer without a second `getSettings`.
 */
export interface TelegramSettings {
  mode?: TelegramMode
  invite_link_private?: string
  invite_link_group?: string
  /**
   * The `id` is what `removeTelegramUser` expects as `user_id`; `display_name` may be missing and
   * cannot identify the user.
   */
  connected_user?: { id: string; display_name?: string }[]
}
export interface SmsSettings {
  mode?: SmsMode
}
/**
 * A failure can arrive as an ordinary answer with "FAIL", so a call that did not throw has not
 * necessarily stored or removed the token.
 */
interface PushTokenResponse {
  result?: 'SUCCESS' | 'FAIL'
}

export class NotificationServiceHttpClient extends defineService(
  'zorun.notification.v1.notification.NotificationServiceHttpClient',
  {
    // Whoever has an invite link gets the account's notices.
    getSettings: get<
      Empty,
      { notification_settings?: { telegram_settings?: TelegramSettings; sms_settings?: SmsSettings } }
    >('/v1/notification/settings', confidential),
    setSmsSettings: put<{ mode: SmsMode }, { sms_settings?: SmsSettings }>('/v1/notification/settings/sms'),
    setTelegramSettings: put<{ mode: TelegramMode }, { telegram_settings?: TelegramSettings }>(
      '/v1/notification/settings/telegram',
    ),
    removeTelegramUser: del<{ user_id: string }, { telegram_settings?: TelegramSettings }>(
      '/v1/notification/telegram/user/{user_id}',
    ),
    regenerateTelegramInviteLink: post<Empty, { telegram_settings?: TelegramSettings }>(
      '/v1/notification/telegram/invite-link',
      repeatable,
    ),
    setWebPushToken: post<{ token: string }, PushTokenResponse>('/v1/notification/push/token'),
    unsetWebPushToken: post<{ token: string }, PushTokenResponse>('/v1/notification/push/token/remove'),
  },
) {}

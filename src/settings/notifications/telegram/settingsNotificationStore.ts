import { computed } from 'vue'
import { accept } from '@/core/errors/refusals'
import { createServiceClient } from '@/core/transport/clients'
import { noInvalidateOptions } from '@/core/transport/requestPresets'
import {
  NotificationServiceHttpClient,
  type SmsSettings,
  type TelegramSettings,
} from '@/service-definitions/notification.v1'
import { defineTopicStore } from '@/session/topicStore'
import { missedEvents, useEmitter } from '@/shell/emitter'

const toTelegramSettings = (reply: TelegramSettings = {}) => ({
  isEnabled: reply.mode === 'ENABLED',
  inviteLinkPrivate: reply.invite_link_private ?? '',
  inviteLinkGroup: reply.invite_link_group ?? '',
  connectedUsers: (reply.connected_user ?? []).map((user) => ({
    id: user.id ?? '',
    displayName: user.display_name ?? '',
  })),
})
export type TelegramNotificationSettings = ReturnType<typeof toTelegramSettings>
export type TelegramConnectedUser = TelegramNotificationSettings['connectedUsers'][number]

const prefersMessengers = (reply?: SmsSettings) => reply?.mode === 'PREFER_INSTANT_MESSENGERS'

/** Notices by Telegram, and whether SMS repeats them. The service refuses a change by answering without the settings. */
export const useSettingsNotificationStore = defineTopicStore('settingsNotification', (topic) => {
  const service = createServiceClient(NotificationServiceHttpClient)

  const settings = topic.resource({
    empty: () => ({ telegram: toTelegramSettings(), prefersMessengers: true }),
    async read(options) {
      const { notification_settings: stored } = await service.getSettings({}, options)
      return {
        telegram: toTelegramSettings(stored?.telegram_settings),
        prefersMessengers: prefersMessengers(stored?.sms_settings),
      }
    },
  })
  useEmitter().on(({ name }) => {
    // On a phone the panel sleeps while the customer adds the bot in Telegram: it catches up when it wakes.
    if (['notification.customer.telegram.subscribed', missedEvents].includes(name)) void settings.refresh()
  })

  const changeTelegram = (send: () => Promise<{ telegram_settings?: TelegramSettings }>) =>
    settings.change(async () => toTelegramSettings(await accept(send(), 'telegram_settings')), {
      show: (data, telegram) => ({ ...data, telegram }),
    })

  function setSmsPreferInstantMessengers(isPreferred: boolean) {
    const mode = isPreferred ? 'PREFER_INSTANT_MESSENGERS' : 'ALWAYS_SEND'
    return settings.change(() => accept(service.setSmsSettings({ mode }, noInvalidateOptions()), 'sms_settings'), {
      show: (data, saved) => ({ ...data, prefersMessengers: prefersMessengers(saved) }),
    })
  }

  const setTelegramEnabled = (isEnabled: boolean) =>
    changeTelegram(() =>
      service.setTelegramSettings({ mode: isEnabled ? 'ENABLED' : 'DISABLED' }, noInvalidateOptions()),
    )

  /** Also ends all connections that the old links have made. */
  const regenerateTelegramInviteLink = () =>
    changeTelegram(() => service.regenerateTelegramInviteLink({}, noInvalidateOptions()))

  const removeTelegramUser = (id: string) =>
    changeTelegram(() => service.removeTelegramUser({ user_id: id }, noInvalidateOptions()))

  return {
    settings,
    telegramSettings: computed(() => settings.data.telegram),
    /** What a messenger has delivered is not repeated by SMS. */
    isSmsPreferInstantMessengers: computed(() => settings.data.prefersMessengers),
    loadSettings: () => settings.load(),
    setSmsPreferInstantMessengers,
    setTelegramEnabled,
    regenerateTelegramInviteLink,
    removeTelegramUser,
  }
})

import { computed } from 'vue'
import { unlessDone } from '@/core/errors/lostReply'
import { RefusalError } from '@/core/errors/refusals'
import { createServiceClient } from '@/core/transport/clients'
import { freshReadOptions, noInvalidateOptions } from '@/core/transport/requestPresets'
import {
  NotificationServiceHttpClient,
  type SmsSettings,
  type TelegramSettings,
} from '@/service-definitions/notification.v1'
import { defineTopicStore } from '@/session/topicStore'
import { useEmitter } from '@/shell/emitter'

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
    if (name === 'notification.customer.telegram.subscribed') void settings.refresh()
  })

  /** `isDone`: by the stored settings the change was made, and only its reply is lost. */
  const changeTelegram = (
    send: () => Promise<{ telegram_settings?: TelegramSettings }>,
    isDone: (stored: TelegramSettings) => boolean,
  ) =>
    settings.change(
      async () => {
        async function findDone() {
          const stored = (await service.getSettings({}, freshReadOptions())).notification_settings?.telegram_settings
          return stored && isDone(stored) && { telegram_settings: stored }
        }
        const { telegram_settings } = await send().catch(unlessDone(findDone))
        if (!telegram_settings) throw new RefusalError()
        return toTelegramSettings(telegram_settings)
      },
      { show: (data, telegram) => ({ ...data, telegram }) },
    )

  const setSmsPreferInstantMessengers = (isPreferred: boolean) =>
    settings.change(
      async () => {
        const mode = isPreferred ? ('PREFER_INSTANT_MESSENGERS' as const) : ('ALWAYS_SEND' as const)
        const { sms_settings } = await service
          .setSmsSettings({ mode }, noInvalidateOptions())
          .catch(
            settings.unlessShown((stored) => stored.prefersMessengers === isPreferred && { sms_settings: { mode } }),
          )
        if (!sms_settings) throw new RefusalError()
        return prefersMessengers(sms_settings)
      },
      { show: (data, saved) => ({ ...data, prefersMessengers: saved }) },
    )

  const setTelegramEnabled = (isEnabled: boolean) =>
    changeTelegram(
      () => service.setTelegramSettings({ mode: isEnabled ? 'ENABLED' : 'DISABLED' }, noInvalidateOptions()),
      (stored) => toTelegramSettings(stored).isEnabled === isEnabled,
    )

  /** With the old links all connections go. */
  function regenerateTelegramInviteLink() {
    const { inviteLinkPrivate } = settings.data.telegram
    return changeTelegram(
      () => service.regenerateTelegramInviteLink({}, noInvalidateOptions()),
      (stored) => stored.invite_link_private !== inviteLinkPrivate,
    )
  }

  const removeTelegramUser = (id: string) =>
    changeTelegram(
      () => service.removeTelegramUser({ user_id: id }, noInvalidateOptions()),
      (stored) => !stored.connected_user?.some((user) => user.id === id),
    )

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

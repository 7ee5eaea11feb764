import {
  NotificationServiceHttpClient,
  type SmsSettings,
  type TelegramSettings,
} from '@/service-definitions/notification.v1'
import { implement } from '../server/implement'
import { nextId, worldState, type World } from '../server/world'

const inviteLinks = (world: World) => ({
  invite_link_private: `https://zorun.example/telegram/${world.id}-${nextId()}`,
  invite_link_group: `https://zorun.example/telegram/group/${world.id}-${nextId()}`,
})
const telegram = worldState<TelegramSettings>((world) => ({
  mode: 'DISABLED',
  connected_user: [],
  ...inviteLinks(world),
}))
const sms = worldState<SmsSettings>(() => ({ mode: 'ALWAYS_SEND' }))

export default implement(NotificationServiceHttpClient, {
  getSettings: (_, world) => ({
    notification_settings: { telegram_settings: telegram(world), sms_settings: sms(world) },
  }),
  setSmsSettings: ({ mode }, world) => ({ sms_settings: Object.assign(sms(world), { mode }) }),
  setTelegramSettings: ({ mode }, world) => ({ telegram_settings: Object.assign(telegram(world), { mode }) }),
  removeTelegramUser({ user_id }, world) {
    const own = telegram(world)
    own.connected_user = own.connected_user?.filter(({ id }) => id !== user_id)
    return { telegram_settings: own }
  },
  regenerateTelegramInviteLink: (_, world) => ({
    telegram_settings: Object.assign(telegram(world), inviteLinks(world)),
  }),
  setWebPushToken: ({ token }) => ({ result: token ? 'SUCCESS' : 'FAIL' }),
  unsetWebPushToken: ({ token }) => ({ result: token ? 'SUCCESS' : 'FAIL' }),
})

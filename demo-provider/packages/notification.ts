/*
 * Answers the notification settings calls from state kept for each world, and serves the page
 * behind an invite link. The mode, the connected users and the invitation live together in hub,
 * and the telegram calls answer with a block built anew from it. Its links carry the login and the
 * invitation. Opening one leads to acceptInvitation, which checks both, adds a user, turns the
 * mode on and sends an event.
 */
import { randomUUID } from 'node:crypto'
import {
  NotificationServiceHttpClient,
  type SmsSettings,
  type TelegramSettings,
} from '@/service-definitions/notification.v1'
import { implement, implementOpenPath, type Call } from '../server/implement'
import { sendEvent } from '../server/live'
import { nextId, worldOf, worldState, type World } from '../server/world'

const maxUsers = 3

const hub = worldState(() => ({
  mode: 'DISABLED' as TelegramSettings['mode'],
  users: [] as NonNullable<TelegramSettings['connected_user']>,
  invitation: randomUUID(),
}))
const sms = worldState<SmsSettings>(() => ({ mode: 'ALWAYS_SEND' }))

function telegram(world: World, call: Call) {
  const { mode, users, invitation } = hub(world)
  // The link points back to the host this request came to, with http when no proxy names the
  // protocol. Its path has to fit the open route registered below.
  const link = `${call.headers['x-forwarded-proto'] ?? 'http'}://${call.headers.host}/gateway/bot/${world.login}/${invitation}`
  const telegram_settings: TelegramSettings = {
    mode,
    connected_user: users,
    invite_link_private: `${link}/private`,
    invite_link_group: `${link}/group`,
  }
  return { telegram_settings }
}

const page = (russian: string, english: string) => `<!doctype html>
<html lang="ru">
<meta charset="utf-8"><meta name="viewport" content="width=device-width"><title>Zorun</title>
<body style="font: 16px/1.5 system-ui, sans-serif; margin: 15vh 1rem; text-align: center">
<h1>${russian}</h1><p lang="en">${english}</p>
</html>`

/** In place of the messenger: whoever opens an invite link has added the bot. */
function acceptInvitation({ login, invitation, chat }: Record<string, unknown>, _: unknown, call: Call) {
  const world = worldOf(String(login))
  // An unknown login and an outdated invitation get the same page, so links made before a
  // regeneration end here.
  if (!world || hub(world).invitation !== invitation)
    return call.fail(404, page('Ссылка устарела', 'The link is out of date'))
  const { users } = hub(world)
  // Two users leave room for a third; at three the page says so and nothing changes.
  if (users.length >= maxUsers) return page('Подключено уже три устройства', 'Three devices are connected already')
  const id = String(nextId())
  users.push({ id, display_name: chat === 'group' ? `Дежурные <${id}>` : `@anna_${id}` })
  hub(world).mode = 'ENABLED'
  sendEvent(world, 'notification.customer.telegram.subscribed', {})
  return page('Бот подключён', 'The bot is connected')
}

export default [
  ...implement(NotificationServiceHttpClient, {
    getSettings: (_, world, call) => ({
      notification_settings: { ...telegram(world, call), sms_settings: sms(world) },
    }),
    setSmsSettings: ({ mode }, world) => ({ sms_settings: Object.assign(sms(world), { mode }) }),
    setTelegramSettings({ mode }, world, call) {
      hub(world).mode = mode
      return telegram(world, call)
    },
    removeTelegramUser({ user_id }, world, call) {
      // An unknown id changes nothing, and removing the last user leaves the mode as it was.
      hub(world).users = hub(world).users.filter(({ id }) => id !== user_id)
      return telegram(world, call)
    },
    regenerateTelegramInviteLink(_, world, call) {
      // Both change together: old links stop matching and the users who came by them are dropped,
      // while the mode stays.
      Object.assign(hub(world), { users: [], invitation: randomUUID() })
      return telegram(world, call)
    },
    setWebPushToken: ({ token }) => ({ result: token ? 'SUCCESS' : 'FAIL' }),
    unsetWebPushToken: ({ token }) => ({ result: token ? 'SUCCESS' : 'FAIL' }),
  }),
  ...implementOpenPath('GET', '/gateway/bot/{login}/{invitation}/{chat}', acceptInvitation),
]

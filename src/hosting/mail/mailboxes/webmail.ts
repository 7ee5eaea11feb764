import { settings } from '@/config'
import { isNative } from '@/core/native/native'
import { currentLocale } from '@/core/text/i18n'
import { toolBridgeAddress } from '@/shell/device/adminerBridge'
import { isSafari } from '@/uikit/browser/devices'
import { openUrl } from '@/uikit/browser/openUrl'
import { openWindowFor, submitHiddenForm } from '@/uikit/browser/windows'
import type { MailboxRecord } from '../mailModel'
import { useMailStore } from '../mailStore'

async function signInFields(mailbox: MailboxRecord) {
  const { token, service_key } = await useMailStore().createAuthToken(mailbox)
  return {
    _user: mailbox.email,
    _action: 'login',
    _task: 'login',
    _timezone: 4,
    auth_token: token,
    session_language: { ru: 'ru_RU', en: 'en_GB' }[currentLocale()],
    cp_service_key: service_key,
    height: screen.height,
    width: screen.width,
  }
}

/** Call it while the click is answered: later the browser blocks the new window. */
export async function openWebmail(mailbox: MailboxRecord) {
  const address = `${settings.webmailUrl}/index.php`
  if (isNative()) openUrl(toolBridgeAddress(address, await signInFields(mailbox)))
  else if (isSafari) submitHiddenForm(address, 'POST', await signInFields(mailbox))
  else await openWindowFor(async () => ({ address, method: 'POST', fields: await signInFields(mailbox) }))
}

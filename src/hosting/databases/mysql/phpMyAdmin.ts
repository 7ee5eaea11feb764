import { settings } from '@/config'
import { isNative } from '@/core/native/native'
import { toolBridgeAddress } from '@/shell/device/adminerBridge'
import { openUrl } from '@/uikit/browser/openUrl'
import { openWindowFor } from '@/uikit/browser/windows'

export const phpMyAdminAddress = (serverName: string) => settings.phpMyAdminUrl.replace('{server}', serverName)

/**
 * Signs in to phpMyAdmin in a new window, which opens at once: call it in the click. Without a password the window closes
 * again. The result tells whether the customer has got there.
 */
export async function openPhpMyAdmin(serverName: string, db: string, findPassword: () => Promise<string>) {
  const address = `${phpMyAdminAddress(serverName)}/index.php`
  async function find() {
    const password = await findPassword()
    if (!password) return undefined
    return { address, method: 'POST' as const, fields: { pma_username: db, pma_password: password, db, server: 1 } }
  }
  if (!isNative()) return openWindowFor(find)

  const found = await find()
  if (found) openUrl(toolBridgeAddress(address, found.fields))
  return found !== undefined
}

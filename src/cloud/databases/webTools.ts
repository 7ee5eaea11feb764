/**
 * phpMyAdmin and Adminer, which run beside each service. Call these in the click: the window opens at once, and closes
 * again when `find` fails or gives nothing.
 */
import { isNative } from '@/core/native/native'
import type { MysqlDb, PgDb, PgRole } from '@/service-definitions/cloudDatabase.v1'
import { toFormBody } from '@/service-definitions/encoding'
import { adminerBridgeAddress } from '@/shell/device/adminerBridge'
import { isSafari } from '@/uikit/browser/devices'
import { openWindowFor, submitHiddenForm, type Destination } from '@/uikit/browser/windows'

/** Safari gets the tool in the panel's own window. */
async function openTool(url: string, find: () => Promise<Destination | undefined>) {
  if (!url) return
  if (!isSafari || isNative()) return void (await openWindowFor(find))
  const destination = await find()
  if (destination) submitHiddenForm(destination.address, destination.method, destination.fields)
}

const toolAddress = (url: string, fields: object = {}) => `${url}/?${toFormBody({ uid: Date.now(), ...fields })}`

export const localHost = 'localhost'

/** The login for phpMyAdmin; nothing unless the customer has saved the password for it. */
export function phpMyAdminSignIn(db?: MysqlDb) {
  const access = db?.pma_password_saved && db.access?.find(({ host }) => host === localHost)
  return access ? { pma_username: db.name, pma_password: access.password ?? '', db: db.name } : undefined
}

/** The tool takes its password from the address, which therefore must reach no log and no counter. */
export const openPhpMyAdmin = (url: string, findFields: () => Promise<object | undefined>) =>
  openTool(url, async () => ({ address: toolAddress(url, await findFields()) }))

function adminerDestination(url: string, { role, db }: { role?: PgRole; db?: PgDb }): Destination {
  const owner = role && role.name === db?.owner ? { db: db.name, username: role.name } : undefined
  if (!role?.password || !db?.name) return { address: toolAddress(url, owner) }
  if (isNative()) return { address: adminerBridgeAddress(url, owner && { ...owner, password: role.password }) }
  const fields = { 'auth[password]': role.password, 'auth[username]': role.name, 'auth[db]': db.name }
  return { address: toolAddress(url, owner), method: 'POST', fields }
}

export const openDatabaseAdminTool = (url: string, find: () => Promise<{ role?: PgRole; db?: PgDb } | undefined>) =>
  openTool(url, async () => {
    const found = await find()
    return found && adminerDestination(url, found)
  })

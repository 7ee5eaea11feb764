/*
 * Manages the FTP accounts kept in the hosting state of a world. Requests that change an account
 * look it up first and end in a 404 if it is unknown, while broken rules come back as refusals
 * with a code. Changes are made on the stored objects, and `toAccount` turns these into the form
 * that clients get.
 */
import { FtpServiceHttpClient, type FtpAccount } from '@/service-definitions/ftp.v1'
import { customer, customerFacts } from '../account/customer'
import { hosting, makeDirectory, type HostedFtpAccount } from '../account/hosting'
import { implement, refuse, type Call } from '../server/implement'
import { nextId, type World } from '../server/world'

customerFacts((world) => ({ usage: { ftp: hosting(world).ftp.length } }))

/**
 * The home directory `/` and a missing SSH access are both sent as undefined, so an absent field
 * has a meaning for the client.
 */
const toAccount = ({ id, login, path, hasSsh }: HostedFtpAccount): FtpAccount => ({
  id,
  login,
  home_path: path === '/' ? undefined : path,
  ssh_status: hasSsh || undefined,
})

/**
 * Compares as strings, so that 7 and "7" find the same account.
 */
const find = (world: World, id: unknown) => hosting(world).ftp.find((account) => String(account.id) === String(id))
const known = (world: World, id: unknown, call: Call) => find(world, id) ?? call.fail(404)

/**
 * Returns the first fault, or undefined for a good password; the order of the checks decides which
 * code the user sees.
 */
function passwordFault(password: string, login: string) {
  if (!password) return 'PASSWORD_EMPTY'
  if (password.length < 6) return 'PASSWORD_TOO_SHORT'
  if (!/^[\x21-\x7e]{6,64}$/.test(password)) return 'PASSWORD_INCORRECT'
  if (![/[a-z]/, /[A-Z]/, /\d/, /[^a-z\d]/i].every((kind) => kind.test(password))) return 'PASSWORD_TOO_WEAK'
  // Parts of one or two characters are too common to forbid: for the login `u1_shop`, `MyShop#12`
  // is refused for `shop`, while `u1` is not looked for.
  const parts = login.toLowerCase().split('_')
  if (parts.some((part) => part.length > 2 && password.toLowerCase().includes(part)))
    return 'INVALID_SEQUENCE_IN_PASSWORD'
  return undefined
}

function suffixFault(suffix: string, login: string) {
  if (!suffix) return 'SUFFIX_EMPTY'
  if (!/^[a-z\d]+$/i.test(suffix)) return 'SUFFIX_INVALID'
  // The limit holds for the whole login, with the world's own login and the underscore, not for
  // the suffix alone.
  return login.length > 32 ? 'SUFFIX_TOO_LONG' : undefined
}

function pathFault(path: string) {
  if (!/^(\/[\w.!-]*)+$/.test(path) || path.includes('..')) return 'PATH_INVALID'
  return /^\/\.(zorun|service)(\/|$)/.test(path) ? 'INVALID_HOMEDIR' : undefined
}

export default implement(FtpServiceHttpClient, {
  findAll: (_, world) => ({ ftp_account: hosting(world).ftp.map(toAccount) }),
  findOne({ id, login }, world) {
    if (!id && !login) return refuse('SEARCH_SCOPE_NOT_SET')
    const found = hosting(world).ftp.find((account) => account.id === id || account.login === login)
    return { ftp_account: found && toAccount(found) }
  },
  createAccount({ suffix, path, password, enable_ssh }, world) {
    const { ftp } = hosting(world)
    const { plan, isSshAvailable } = customer(world)
    const login = `${world.login}_${suffix}`
    const fault = suffixFault(suffix, login) ?? passwordFault(password, login) ?? pathFault(path)
    if (fault) return refuse(fault)
    if (ftp.some((account) => account.login === login)) return refuse('ALREADY_EXISTS')
    // A plan that names no number of accounts has no limit.
    if (ftp.length >= (plan.ftp ?? Infinity)) return refuse('OUT_OF_LIMIT')
    if (enable_ssh && !isSshAvailable) return refuse('SSH_UNAVAILABLE')
    // Folds repeated slashes and drops the last one, so `/a//b/` is stored as `/a/b`. A lone `/`
    // stays, since the second pattern needs a character before the slash.
    const account = { id: nextId(), login, path: path.replace(/\/+/g, '/').replace(/(.)\/$/, '$1'), hasSsh: enable_ssh }
    makeDirectory(world, account.path)
    ftp.push(account)
    return { ftp_account: toAccount(account) }
  },
  deleteAccount({ id }, world, call) {
    const account = known(world, id, call)
    const own = hosting(world)
    // Puts a new array in place of the old, so a list taken from `hosting` earlier still holds the
    // deleted account.
    own.ftp = own.ftp.filter((other) => other !== account)
    return { success: true }
  },
  changePassword({ id, password }, world, call) {
    const fault = passwordFault(password, known(world, id, call).login)
    return fault ? refuse(fault) : { success: true }
  },
  enableSsh({ id }, world, call) {
    const account = known(world, id, call)
    // Only switching on depends on the customer's right to SSH; switching off works without it.
    if (!customer(world).isSshAvailable) return refuse('NOT_AVAILABLE')
    account.hasSsh = true
    return { ftp_account: toAccount(account) }
  },
  disableSsh({ id }, world, call) {
    const account = known(world, id, call)
    account.hasSsh = false
    return { ftp_account: toAccount(account) }
  },
})

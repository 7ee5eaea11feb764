import type { FtpAccount } from '@/service-definitions/ftp.v1'
import type { Site } from '@/service-definitions/siteProtected.v1'

/** One home directory in the table, with the accounts that begin there. */
export interface FtpDirectoryRow {
  path: string
  ftp_accounts: FtpAccount[]
}

/** One directory has one name: "/backup/" is "/backup". */
const toPath = (directory?: string) => `/${(directory ?? '').split('/').filter(Boolean).join('/')}`

/** Every site has a row, also without accounts; then come the other directories that accounts use or have used. */
export function buildDirectoryRows(
  sites: readonly Pick<Site, 'doc_root'>[],
  accounts: readonly FtpAccount[],
  others: readonly string[] = [],
): FtpDirectoryRow[] {
  const rows = new Map<string, FtpAccount[]>()
  const rowOf = (directory?: string) => {
    const path = directory && rows.has(directory) ? directory : toPath(directory)
    const known = rows.get(path) ?? []
    rows.set(path, known)
    return known
  }
  for (const { doc_root } of sites) rowOf(doc_root)
  for (const account of accounts) rowOf(account.home_path).push(account)
  others.forEach(rowOf)
  return Array.from(rows, ([path, ftp_accounts]) => ({ path, ftp_accounts }))
}

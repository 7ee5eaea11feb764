import type { FtpAccount } from '@/service-definitions/ftp.v1'
import type { FtpDirectoryRow } from './directoryRows'

/** What the table may have open: one dialog, whichever line asked for it. */
export type FtpDialog =
  | { kind: 'create'; directory: FtpDirectoryRow }
  | { kind: 'password' | 'remove'; account: FtpAccount }

/** The CMS installer, in its section of the older panel. */
import { asRead, defineService, panel, repeatable, type Empty } from './defineService'

export interface InstalledCmsRow {
  /** Of the installation. */
  id: number | string
  site_id: number | string
  /** The site's directory. */
  path?: string
  domains?: string[]
  cms?: { name?: string; name_display?: string; version?: string }
  cp_url?: string
  /** "installing", "installed" or "error". */
  status?: string
}
export interface CmsVersion {
  version: string
  version_display?: string
  /** In roubles. */
  price?: number | string
  /** "0": it may be installed from the panel. */
  is_buy_only?: string
}
export interface CmsEntry {
  name: string
  name_display?: string
  cms_desc?: string
  cms_url?: string
  /** Ids in the catalogue's `settings`. */
  settings?: string[]
  versions?: CmsVersion[]
  is_free?: string
  /** "1" universal, "2" online shop, "3" blog or forum. */
  types?: string[]
}
export interface CmsCatalog {
  cms_to_install?: CmsEntry[]
  settings?: Record<string, { name: string } | undefined>
  sites_domains?: unknown
}
export type CmsSettings = Partial<
  Record<
    'site_url' | 'site_path' | 'dbname' | 'dbpassword' | 'admin_login' | 'admin_password' | 'admin_email',
    { value?: string; name_display?: string }
  >
>
export interface InstalledCmsReply {
  name?: string
  name_display?: string
  cms_desc?: string
  cms_url?: string
  /** The administration page, below the site's address. */
  cp_url?: string
  /** Markup in which $1, $2 and $3 stand for the site's address, the database and its password. */
  complete_text?: string
  settings?: CmsSettings
}
export interface InstallCmsRequest {
  cms_name: string
  version: string
  site_id: string
  /** The id of the domain. */
  site_url: string
  io: Record<'site_name' | 'site_description' | 'admin_login' | 'admin_password' | 'admin_email', string>
  /** Empty: the installer chooses name and password. */
  db_suffix: string
  db_passwd: string
}
export interface InstallCmsReply {
  /** One of `InstallCmsErrorCode`. */
  mysql_error?: number | string
  sites_cms?: { installed?: InstalledCmsRow[] }
  complete_text?: string
  info?: { settings?: CmsSettings }
}

const read = asRead.defaults

export class LegacyCmsClient extends defineService('legacy.LegacyCmsClient', {
  getSitesCms: panel<Empty, { installed?: InstalledCmsRow[] }>('cms', 'get_sites_cms', read),
  getCmsToInstall: panel<Empty, CmsCatalog>('cms', 'get_cms_to_install', read),
  /** Holds passwords, so it is kept nowhere. */
  getInstalledCmsInfo: panel<{ install_id: string }, InstalledCmsReply>('cms', 'get_installed_cms_info', {
    ...read,
    clientCacheable: false,
  }),
  /** `size` is in KiB. */
  checkSiteFiles: panel<{ site_id: string }, { count?: number; size?: number }>('cms', 'check_site_files', read),
  installCms: panel<InstallCmsRequest, InstallCmsReply>('cms', 'cms_install'),
  /** Refuses with `CMS_ALREADY_REMOVED`. */
  deleteCms: panel<{ install_id: string; remove_db: boolean }, object>('cms', 'delete_cms', repeatable.defaults),
}) {}

export const InstallCmsErrorCode = {
  DbLimitExceeded: 1,
  DbAlreadyExist: 107,
  DbPasswordContainUserName: 108,
  DbPasswordInvalid: 109,
} as const
export const CMS_ALREADY_REMOVED = 2

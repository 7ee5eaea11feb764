/** Values, limits and enumerations that more than one section uses. */
import { settings } from '@/config'

/** Fixed settings: cookie names, service keys and base addresses. */
export const appConstants = {
  S3_URI: settings.S3_URI,
  /** The cookie that holds the session token. */
  JWT_COOKIE_KEY: '--zorun--auth-token',
  CLOUDPAYMENTS_KEY: settings.CLOUDPAYMENTS_KEY,
  DADATA_API_KEY: settings.DADATA_API_KEY,
  STATIC_FILES_HOST: settings.STATIC_FILES_HOST,
  APP_CLIENT_IMG_PROXY_BASE_URL: settings.APP_CLIENT_IMG_PROXY_BASE_URL,
  APP_CLIENT_ICONS_BASE_URL: settings.APP_CLIENT_ICONS_BASE_URL,
  APP_CLIENT_STATIC_BASE_URL: settings.APP_CLIENT_STATIC_BASE_URL,
  FIREBASE_CONFIG: settings.FIREBASE_CONFIG,
} as const

/** What the cloud remembers in this browser until the customer signs out. */
export const remembered = { sshAddressCookie: 'activeSshAddress_', foldedGroupsDatabase: 'AppExpansion' }

export const CLOUD_REGION = 'ru1'
/** The provider's clock, Moscow's: times that its services write without a zone are meant so. */
export const providerZone = '+03:00'
/** Its distance from UTC in ms. Reckoned: the browser's own calendar takes a phone 100 ms when it is first asked. */
export const providerOffset = -Date.parse(`1970-01-01T00:00${providerZone}`)
/** Behind a bucket's name: the bucket's host. */
export const S3_HOST_SUFFIX = `.s3.${CLOUD_REGION}.storage.${settings.s3Domain}`

export enum ListViewMode {
  Table = 'table',
  Cards = 'cards',
}

/** Periods of the server charts. */
export enum TimePeriod {
  Hour,
  Day,
  Week,
  Month,
  Year,
}

export const dayMs = 86_400_000

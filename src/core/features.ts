/**
 * Which screens, buttons and whole sections are switched on. `settings.features` adds names and takes them away, so every
 * screen must run with its features on and off.
 */
import { settings } from '@/config'

const builtIn = `
  fm backup crontab services ip-management dns domains domain-management domain-registration domain-administrators
  ssl-install mysql sites settings recovery-banner password-recovery mail mysql-phpmyadmin ftp account-server
  mysql-connection-info domain-binding php-settings mysql-edit multiaccounts mail-manage settings-history ftp-edit
  sites-delete vps sites-manage mysql-create ftp-manage ssh-access settings-security passkey extra-email-add
  extra-email-remove profile-edit phone-edit log log-ftp log-awstats info info-load info-account-charts
  info-server-chart cloudservices cloudservices/redis cloudservices/memcached redis-sessions
  cloudservices/tarantool cloudservices/sphinx cloudservices/site-analyzer cloudservices/sitemap
  cloudservices/rank-tracker cloudservices-load-charts login-logo ssl-letsencrypt mysql-db-size mysql-statistics
  support navbar-hosting knowledge-base entry-page domain-authcode switchtopaid notification-settings
  telegram-notifications-modal appearance-settings phone-access-restore support-settings-link two-factor-restore
  broken-images legacy-articles sites-statistics profiler gtag avatar cms pay all-payment-methods services-balance
  multiaccounts-billing`

const enabled = new Set(builtIn.trim().split(/\s+/))
for (const name of settings.features)
  if (name.startsWith('-')) enabled.delete(name.slice(1))
  else enabled.add(name)

const forDevelopers = new Set(['payhistory'])

/** On for developer accounts only. */
export const isDevFeature = (name: string) => forDevelopers.has(name)

/** `isDev`: the customer's record names a developer account. */
export const isFeatureEnabled = (name: string, isDev = false) => enabled.has(name) || (isDev && isDevFeature(name))

interface RouteFeature {
  feature: string
  paths: RegExp
  /** Where the visitor is led instead; by default to the section's root. */
  redirect?: string
  /** Developer accounts are refused like everyone else. */
  forEveryone?: boolean
}

const routeFeatures: RouteFeature[] = [
  { feature: 'domain-administrators', paths: /^\/domains\/administrator(\/|$)/ },
  { feature: 'esia', paths: /^\/domains\/(callback\/)?esia(\/|$)/, redirect: '/domains/administrator' },
  { feature: 'domain-registration', paths: /^\/domains\/(register|transfer-zorun)(\/|$)/ },
  { feature: 'ssl-install', paths: /^\/domains\/[^/]+\/ssl\/install(\/|$)/ },
  { feature: 'pay-tabs', paths: /^\/pay\/history(\/|$)/, forEveryone: true },
  { feature: 'settings-history', paths: /^\/settings\/history(\/|$)/ },
  { feature: 'settings-security', paths: /^\/settings\/(security|password)(\/|$)/ },
  { feature: 'api-access', paths: /^\/settings\/security\/api(\/|$)/ },
  { feature: 'log-ftp', paths: /^\/log\/ftp(\/|$)/i },
  { feature: 'info-load', paths: /^\/info\/load(\/|$)/, redirect: '/info/account' },
]

/** The first entry of this path whose feature is off; undefined for an open page. */
export const findRouteRefusal = (path: string, isDev = false) =>
  routeFeatures.find(
    ({ feature, paths, forEveryone }) => !isFeatureEnabled(feature, isDev && !forEveryone) && paths.test(path),
  )

import type { Call } from './implement'

/** Single features that are off in the panel as it is built; "all" stands for them. */
const singleFeatures = `
  api-access appzi auto-payment backup-download-link backup-on-demand cloud-promo domain-documents esia
  expired-password-change header-alerts hosting metrics-events mysql-manage pay-tabs payhistory password-recovery-sms
  phone-verify-modal services-block-date sitemap-publication sitemoves ssl-paid support-contacts
  support-customer-avatar`
  .trim()
  .split(/\s+/)

/** "all,-esia": names separated by commas. */
const featuresIn = (list = '') =>
  list
    .split(',')
    .filter(Boolean)
    .flatMap((name) => (name === 'all' ? singleFeatures : name))

export function switchedFeatures(call: Call) {
  // A browser test switches features with the cookie "demo-features", as `FEATURES` does for the whole demo.
  const more = /(?:^|; )demo-features=([^;]*)/.exec(call.headers.cookie?.toString() ?? '')?.[1] ?? ''
  return [...featuresIn(process.env.FEATURES), ...featuresIn(decodeURIComponent(more))]
}

export const isSwitchedOn = (call: Call, name: string) =>
  switchedFeatures(call).findLast((word) => word === name || word === `-${name}`) === name

/** What stands beside the services: the panel's settings, static files, and pages of the older panel. */
import { suggestionsKey } from '../account/suggestionsKey'
import { switchedFeatures } from '../server/features'
import { implementOpenPath, implementPath } from '../server/implement'

const sections = [
  'document',
  'partnership',
  'partners',
  'payout',
  'promo',
  'new-year-2025',
  'server',
  'feedback',
  'cloudservices/imunify',
]
const cloudSections = ['backup', 'images', 'network-drives', 'k8s', 'lb', 'registry']

/** Every section is open, so no banner says that some are still closed. */
const config = implementOpenPath('GET', '/config.js', (_, _world, call) => {
  // The body is an assignment to window.ZORUN_CONFIG, so it goes out as a script and not as JSON.
  call.setHeader('content-type', 'text/javascript; charset=utf-8')
  // Built anew for each call, because switchedFeatures and the host in two of the URLs depend on
  // the request.
  const settings = {
    features: [...sections, '-recovery-banner', ...switchedFeatures(call)],
    cloudSections,
    DADATA_API_KEY: suggestionsKey,
    signInToken: 'demo0provider00',
    supportPhones: [
      { label: 'Россия', number: '8 800 000-00-00' },
      { label: 'СПб', number: '+7 812 000-00-00' },
      { label: 'Москва', number: '+7 495 000-00-00' },
      { label: 'Казахстан', number: '+7 727 000-00-00' },
    ],
    phpMyAdminUrl: `http://${call.headers.host}/servers/{server}/phpMyAdmin`,
    vncUrl: `http://${call.headers.host}`,
    webmailUrl: '/webmail',
    telegramSupportUrl: 'https://zorun.example/telegram-support',
    vkPageUrl: 'https://zorun.example/vk',
    telegramChannelUrl: 'https://zorun.example/telegram',
  }
  return `window.ZORUN_CONFIG = ${JSON.stringify(settings)}`
})

/**
 * The drawing lies at the right end, between 720 and 870 of 960. Hence xMaxYMid with slice: a
 * narrower frame crops the plain left side and keeps the shapes.
 */
const coverOfBackups = `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 960 160" preserveAspectRatio="xMaxYMid slice">
  <rect width="960" height="160" fill="#12355b"/>
  <g fill="none" stroke="#5fa8d3" stroke-width="2">
    <rect x="720" y="34" width="150" height="26" rx="4"/><rect x="720" y="68" width="150" height="26" rx="4"/>
    <rect x="720" y="102" width="150" height="26" rx="4"/>
  </g>
  <g fill="#cae9ff"><circle cx="736" cy="47" r="4"/><circle cx="736" cy="81" r="4"/><circle cx="736" cy="115" r="4"/></g>
</svg>`

/**
 * Each helper's result is spread, so the export is one flat list of routes.
 */
export default [
  ...config,
  ...implementOpenPath('GET', '/files/shared/cp-version.json', () => ({ minVersion: '1.0.0', latestVersion: '1.2.0' })),
  ...implementOpenPath('GET', '/files/shared/appzi.json', () => ({ token: '', pages: [] })),
  ...implementOpenPath('GET', '/files/banners/backups.svg', (_, _world, call) => {
    // Browsers show an SVG as an image only when it arrives under this type.
    call.setHeader('content-type', 'image/svg+xml')
    return coverOfBackups
  }),
  // The file manager is a page of the older panel, outside this one.
  // "/fm/{"type":"home","path":"/blog"}" opens it at a directory.
  ...['/fm', '/fm/', '/fm/{place}', '/fm/{place}/{directory}'].flatMap((path) =>
    implementPath('GET', path, ({ directory = '' }, { login }) => {
      // The slash inside the quoted path splits the address, so the tail of the JSON can come
      // along with the name: a directory of blog"} becomes blog. Only Latin letters, digits,
      // underscores, dots and hyphens stay, which also keeps markup out of the HTML below. Routes
      // without a directory show the login and a slash.
      const place = `${login}/${String(directory).replace(/[^\w.-]/g, '')}`
      return `<!doctype html><title>Файловый менеджер</title><h1>Файловый менеджер</h1><p>${place}</p>`
    }),
  ),
]

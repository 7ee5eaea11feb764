/** The panel's own settings, as `/config.js` gives them: every section open, none of the single features that are off. */
import { implementOpenPath } from '../implement'

const features = ['document', 'partnership', 'partners', 'payout', 'promo', 'server', 'cloudservices/imunify']
const cloudSections = ['images', 'network-drives', 'k8s', 'lb', 'registry']

export default implementOpenPath('GET', '/config.js', (_, _world, call) => {
  call.setHeader('content-type', 'text/javascript; charset=utf-8')
  // A browser test switches further features on with the cookie "demo-features", names separated by commas.
  const more = /(?:^|; )demo-features=([^;]*)/.exec(call.headers.cookie?.toString() ?? '')?.[1] ?? ''
  const config = {
    features: [...features, ...decodeURIComponent(more).split(',').filter(Boolean)],
    cloudSections,
    signInToken: 'demo0provider00',
    supportPhones: [
      { label: 'Россия', number: '8 800 000-00-00' },
      { label: 'СПб', number: '+7 812 000-00-00' },
      { label: 'Москва', number: '+7 495 000-00-00' },
      { label: 'Казахстан', number: '+7 727 000-00-00' },
    ],
    telegramSupportUrl: 'https://zorun.example/telegram-support',
    telegramChannelUrl: 'https://zorun.example/telegram',
  }
  return `window.ZORUN_CONFIG = ${JSON.stringify(config)}`
})

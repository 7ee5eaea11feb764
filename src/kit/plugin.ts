import type { App } from 'vue'
import { settings } from '@/config'
import { createUiKit } from './createUiKit'
import { getTheme } from './themes'

const installed = new WeakSet<App>()

/** The panel's own components in the panel's theme; a deployment may lay its own theme over it. */
export function installKit(app: App) {
  if (installed.has(app)) return
  installed.add(app)
  app.use(createUiKit({ theme: getTheme('cp'), layers: [settings.zorunUi?.theme] }))
}

import type { App } from 'vue'
import { settings } from '@/config'
import { createUiKit } from './createUiKit'
import { getTheme } from './themes'

/** The panel's own components in the panel's theme; a deployment may lay its own theme over it. */
export const installKit = (app: App) =>
  void app.use(createUiKit({ theme: getTheme('cp'), layers: [settings.zorunUi?.theme] }))

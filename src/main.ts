import { createPinia } from 'pinia'
import { createApp } from 'vue'
import { i18n } from '@/core/i18n'
import App from '@/shell/App.vue'
import { loadLayouts } from '@/shell/layouts'
import { router } from '@/shell/router'

import.meta.glob('/src/uikit/style.css', { eager: true })

async function start() {
  const app = createApp(App).use(createPinia()).use(i18n)
  loadLayouts(app) // before the router, whose installation starts the first navigation
  app.use(router)
  await router.isReady() // the splash stays until the first page can be drawn
  app.mount('#app')
}

void start()

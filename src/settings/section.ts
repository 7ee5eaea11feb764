import type { RouteRecordRaw } from 'vue-router'
import { defineSection } from '@/shell/sections/defineSection'
import { texts } from './texts'

/**
 * An address without a screen of its own. A sub-section stays alive behind the others, where an outlet in it would show
 * their screens; so it picks its tab by the route's name, and only among its own names.
 */
const leaf = (path: string, name: string): RouteRecordRaw => ({ path, name, component: { render: () => null } })

export default defineSection({
  texts,
  bannerDialogs: {
    'telegram-notification-promo': () => import('./notifications/telegram/SettingsCommonNotificationTelegramModal.vue'),
  },
  doors: {
    telegramSettings: async () =>
      (await import('./notifications/telegram/settingsNotificationStore')).useSettingsNotificationStore()
        .telegramSettings,
    offerDialog: async () => (await import('./phone/IndexCommonOfferModal.vue')).default,
  },
  routes: [
    {
      path: '/settings',
      component: () => import('./frame/SettingsIndexPage.vue'),
      redirect: '/settings/info/contacts',
      children: [
        {
          path: 'info',
          component: () => import('./info/SettingsInfo.vue'),
          redirect: '/settings/info/contacts',
          children: [
            leaf('contacts', 'settings-info-contacts'),
            leaf('agreement', 'settings-info-agreement'),
            leaf('contract', 'settings-info-contract'),
          ],
        },
        leaf(':unknown(.+)', 'settings-other'),
      ],
    },
  ],
})

import type { RouteRecordRaw } from 'vue-router'
import { defineSection } from '@/shell/sections/defineSection'
import { texts } from './texts'

/**
 * A route without a component. Its parent is kept alive, and a `<RouterView>` in it would render other sections' pages in
 * the background; `SubSection` picks the tab by `route.name`.
 */
const leaf = (path: string, name: string): RouteRecordRaw => ({ path, name, component: { render: () => null } })

export default defineSection({
  texts,
  bannerDialogs: {
    'telegram-notification-promo': () => import('./notifications/telegram/SettingsCommonNotificationTelegramModal.vue'),
  },
  doors: {
    linkedAccountPassword: async () =>
      (await import('./linkedAccounts/MultiaccountsCommonConfirmPasswordModal.vue')).default,
    telegramSettings: async () =>
      (await import('./notifications/telegram/settingsNotificationStore')).useSettingsNotificationStore()
        .telegramSettings,
    offerDialog: async () => (await import('./info/owner/OfferDialog.vue')).default,
    securityBanner: async () => (await import('./security/securityBannerStore')).useSettingsSecurityBannerStore(),
  },
  routes: [
    { path: '/multiaccounts', component: () => import('./linkedAccounts/MultiaccountsIndexPage.vue') },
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
        {
          path: 'security',
          name: 'settings-security',
          component: () => import('./security/SettingsSecurity.vue'),
          redirect: '/settings/security/auth',
          children: [
            leaf('auth', 'settings-security-auth'),
            leaf('ip', 'settings-security-ip'),
            leaf('api', 'settings-security-api'),
          ],
        },
        { path: 'password', redirect: '/settings/security/auth' },
        {
          path: 'history',
          component: () => import('./history/SettingsHistory.vue'),
          redirect: '/settings/history/actions',
          children: [leaf('actions', 'settings-history-actions'), leaf('stats', 'settings-history-stats')],
        },
        {
          path: 'appearance',
          name: 'settings-appearance',
          component: () => import('./appearance/SettingsAppearance.vue'),
        },
        leaf(':unknown(.+)', 'settings-other'),
      ],
    },
  ],
})

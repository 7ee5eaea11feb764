import { defineSection } from '@/shell/sections/defineSection'

export default defineSection({
  texts: () => import('./en.json'),
  routes: [
    {
      path: '/mail',
      component: () => import('./frame/MailPage.vue'),
      children: [
        { path: '', name: 'mail', component: () => import('./domains/MailIndex.vue') },
        { path: ':domainId', name: 'mail-mailbox', props: true, component: () => import('./mailboxes/MailId.vue') },
        {
          path: ':email/settings',
          name: 'mail-settings',
          props: true,
          component: () => import('./settings/MailEmailSettings.vue'),
        },
        {
          path: ':email/synchronization',
          name: 'mail-synchronization',
          props: true,
          component: () => import('./imports/MailEmailSynchronization.vue'),
        },
      ],
    },
  ],
})

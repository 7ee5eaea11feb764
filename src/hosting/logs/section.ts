import { defineSection } from '@/shell/sections/defineSection'

export default defineSection({
  texts: () => import('./en.json'),
  routes: [
    {
      path: '/log',
      component: () => import('./LogSectionPage.vue'),
      children: [
        { path: '', redirect: '/log/web' },
        {
          path: 'web/:fqdn?',
          name: 'log-index-web-fqdn',
          props: true,
          component: () => import('./web/LogWebFqdn.vue'),
        },
        { path: 'ftp', name: 'log-ftp', component: () => import('./ftp/LogFtp.vue') },
      ],
    },
  ],
})

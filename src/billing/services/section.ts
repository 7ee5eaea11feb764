import { defineSection } from '@/shell/sections/defineSection'

export default defineSection({
  texts: () => import('./en.json'),
  routes: [
    { path: '/services', name: 'services', component: () => import('./ServicesIndex.vue') },
    { path: '/switchtopaid', name: 'switchtopaid', component: () => import('./switch/SwitchtopaidIndex.vue') },
  ],
})

import { settings } from '@/config'
import { defineSection } from '@/shell/sections/defineSection'

/**
 * The kit's components in all their states and an order that money is short for, while developing and where a test asks for the feature "dev/kit". Below /main,
 * because no customer's menu opens a section for them.
 */
const isOpen = import.meta.env.DEV || settings.features.includes('dev/kit')

export default defineSection({
  routes: isOpen
    ? [
        { path: '/main/kit', component: () => import('./KitPage.vue') },
        { path: '/main/order', component: () => import('./OrderPage.vue') },
        { path: '/main/project-choice', component: () => import('./cloud/ProjectCase.vue') },
        { path: '/main/cloud-kit', component: () => import('./cloud/CloudKitPage.vue') },
        { path: '/main/cloud-kit/:slug', component: () => import('./cloud/SampleServicePage.vue') },
      ]
    : [],
})

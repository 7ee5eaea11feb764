import { defineSection } from '@/shell/sections/defineSection'
import { texts } from './texts'

export default defineSection({
  texts,
  routes: [{ path: '/mysql', name: 'mysql', component: () => import('./MysqlIndex.vue') }],
  bannerDialogs: { openMysqlMaxSizeModal: () => import('./sizeLimit/MysqlCommonMaxSizeDbModal.vue') },
})

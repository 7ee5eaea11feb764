/*
 * Registers the database section with the shell: its routes, texts and cloud product. The pages,
 * texts and product sit behind dynamic imports, so each loads only when it is asked for.
 */
import { defineSection } from '@/shell/sections/defineSection'

export default defineSection({
  routes: [
    { path: '/cloud/databases', component: () => import('./list/CloudDatabasesList.vue') },
    { path: '/cloud/databases/create', component: () => import('./create/CloudDatabasesCreate.vue') },
    {
      path: '/cloud/databases/:slug',
      name: 'cloud-databases-slug',
      component: () => import('./page/CloudDatabasesSlug.vue'),
    },
    { path: '/cloud/databases/:slug/stats', component: () => import('./statistics/CloudDatabasesSlugStats.vue') },
    { path: '/cloud/databases/:slug/settings', component: () => import('./settings/CloudDatabasesSlugSettings.vue') },
    {
      path: '/cloud/databases/:slug/manage/:subPage(db|role)?',
      component: () => import('./manage/CloudDatabasesSlugManage.vue'),
      // The page gets the last part of the path as a prop: `/manage/role` gives 'role'. The path
      // admits no words but `db` and `role` there.
      props: ({ params }) => ({ subPage: params.subPage }),
    },
  ],
  texts: () => import('./en.json'),
  cloudProducts: [{ path: '/cloud/databases', load: async () => (await import('./cloudProduct')).databasesProduct }],
})

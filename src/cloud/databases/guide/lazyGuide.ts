import { defineAsyncComponent } from 'vue'

export const ConnectionGuide = defineAsyncComponent(() => import('./CloudDatabasesSlugPostgresqlDbAccessesModal.vue'))

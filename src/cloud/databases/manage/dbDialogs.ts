import type { Service } from '@/service-definitions/cloud.v1'
import type { Dialog } from '@/uikit/dialogs/useDialog'
import { getDatabaseServiceHost } from '../model/service'
import CloudDatabasesSlugManageDbCommentModal from './CloudDatabasesSlugManageDbCommentModal.vue'
import CloudDatabasesSlugManageRemoveDbModal from './CloudDatabasesSlugManageRemoveDbModal.vue'

interface DbStore {
  describeDb(serviceId: string, name: string, description: string): Promise<unknown>
  removeDb(serviceId: string, name: string): Promise<unknown>
}

/** The dialogs that the databases of both engines have. */
export const dbDialogs = (dialog: Dialog, store: DbStore, service: Service, name: string) => ({
  editComment: (description?: string) =>
    dialog.open(CloudDatabasesSlugManageDbCommentModal, {
      description,
      save: (text) => store.describeDb(service.id, name, text),
    }),
  askToRemove: (confirmGoal: string, confirmGoalValues: object) =>
    dialog.open(CloudDatabasesSlugManageRemoveDbModal, {
      name,
      place: `${service.display_name}, ${getDatabaseServiceHost(service)}`,
      remove: () => store.removeDb(service.id, name),
      confirmGoal,
      confirmGoalValues,
    }),
})

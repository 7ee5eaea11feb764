import type { Dialog } from '@/uikit/dialogs/useDialog'
import CloudDatabasesSlugManageDbCommentModal from './CloudDatabasesSlugManageDbCommentModal.vue'
import CloudDatabasesSlugManageRemoveDbModal from './CloudDatabasesSlugManageRemoveDbModal.vue'

interface DbStore {
  describeDb(serviceId: string, name: string, description: string): Promise<unknown>
  removeDb(serviceId: string, name: string): Promise<unknown>
}

/** The dialogs that the databases of both engines have. */
export const dbDialogs = (dialog: Dialog, store: DbStore, serviceId: string, name: string) => ({
  editComment: (description?: string) =>
    dialog.open(CloudDatabasesSlugManageDbCommentModal, {
      description,
      save: (text) => store.describeDb(serviceId, name, text),
    }),
  askToRemove: (confirmGoal: string, confirmGoalValues: object) =>
    dialog.open(CloudDatabasesSlugManageRemoveDbModal, {
      name,
      remove: () => store.removeDb(serviceId, name),
      confirmGoal,
      confirmGoalValues,
    }),
})

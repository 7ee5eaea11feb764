/*
 * Composes the actions of one registry from the console's common pin and move actions and from the
 * registry's own dialogs and links. Everything is computed from `shown()`, so locks, links and
 * dialog arguments follow the registry when it changes. A lock doesn't remove an action: it
 * disables it and supplies the hint.
 */
import { computed } from 'vue'
import { useServiceActions, type ServicePage } from '@/cloud/console'
import { attempt } from '@/core/changes/outcome'
import { t } from '@/core/text/i18n'
import type { Registry } from '@/service-definitions/registry.v1'
import type { Dialog } from '@/uikit/dialogs/useDialog'
import { actionLock, getProjectLock, getRegistryLock } from '../model/locks'
import { registryPath } from '../model/paths'
import { generalFailureText } from '../model/registryApi'
import CloudRegistryModalsTokenCreate from '../tokens/CloudRegistryModalsTokenCreate.vue'
import CloudRegistryModalsDelete from './CloudRegistryModalsDelete.vue'
import CloudRegistryModalsEdit from './CloudRegistryModalsEdit.vue'

/** What a registry offers on its card and, with `page`, on its own pages. */
export function useRegistryActions(shown: () => Registry, dialog: Dialog, page?: ServicePage<Registry>) {
  const commonActions = useServiceActions(dialog, 'registry')
  // Called when pinning is run, so the text is made at that moment.
  const pinFailure = () =>
    page
      ? t('Не удалось изменить закрепление. Попробуйте ещё раз или обратитесь в техническую поддержку.')
      : generalFailureText()

  return computed(() => {
    const registry = shown()
    const path = registryPath(registry)
    const { pin, move } = commonActions(registry)
    // The first call fixes the field to focus and the second opens the dialog, so `edit('name')`
    // can be used as a `run`. Without `page` there is nothing to call on closing.
    const edit = (focus: 'name' | 'description') => () =>
      dialog.open(CloudRegistryModalsEdit, { registry, focus, onClose: page?.show })
    // In `pin` and `move` the spread comes first, so that the new `run` and the lock replace the
    // common values. The async arrow turns even a synchronous throw into a rejection for
    // `attempt`. The two locks differ: a registry with the status `ERROR` can't get a token, but
    // its move isn't locked.
    return {
      pin: { ...pin, run: () => attempt(async () => pin.run?.(), { failure: pinFailure() }) },
      move: { ...move, ...actionLock(getProjectLock(registry)) },
      rename: { title: t('Переименовать'), icon: 'edit-16-outlined', run: edit('name') },
      describe: { title: t('Изменить описание'), icon: 'document-16-outlined', run: edit('description') },
      createToken: {
        title: t('Создать токен'),
        icon: 'key-16-outlined',
        ...actionLock(getRegistryLock(registry)),
        run: () => dialog.open(CloudRegistryModalsTokenCreate, { registry }),
      },
      tokens: { title: t('Токены'), icon: 'key-16-outlined', to: `${path}/tokens` },
      statistics: { title: t('Статистика'), icon: 'chart-20-outlined', to: `${path}/stats` },
      settings: { title: t('Настройки'), icon: 'settings-16-outlined', to: `${path}/settings` },
      remove: {
        title: t('Удалить'),
        icon: 'trash-16-outlined',
        isDanger: true,
        run: () => dialog.open(CloudRegistryModalsDelete, { registry, page }),
      },
    }
  })
}

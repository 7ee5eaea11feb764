import { editOf } from '@/core/changes/edits'
import { t } from '@/core/text/i18n'
import type { ApiKey, ApiKeySettings } from '@/service-definitions/llmManagerProtected.v1'
import { GoalTracker } from '@/shell/statistics/metrics'
import { useRunning } from '@/uikit/actions/useRunning'
import { useDialog } from '@/uikit/dialogs/useDialog'
import { showNotification } from '@/uikit/feedback/notifications'
import { warnOf } from '../gateway'
import { useCloudAiModels } from '../models/catalogueStore'
import { API_KEY_LIMIT, keyLimitText, settingsOf } from './apiKeys'
import CloudAiApiKeysDeleteModal from './CloudAiApiKeysDeleteModal.vue'
import CloudAiApiKeysDisableModal from './CloudAiApiKeysDisableModal.vue'
import CloudAiApiKeysModal from './CloudAiApiKeysModal.vue'
import CloudAiApiKeysSecretModal from './CloudAiApiKeysSecretModal.vue'
import { useAiKeysStore } from './keysStore'

/** Tells how it has ended; false keeps its dialog open. */
async function tellOutcome(operation: Promise<unknown>, message: string) {
  try {
    await operation
  } catch (error) {
    warnOf(error)
    return false
  }
  showNotification({ type: 'success', message })
  return true
}

/** Everything that can be done to a key, with its dialogs. */
export function useKeyOperations() {
  const store = useAiKeysStore()
  const { catalogue } = useCloudAiModels()
  const dialog = useDialog()
  const enabling = useRunning()

  const nameOf = (id: string) => store.keys.data.find((key) => key.id === id)?.name

  function openForm(save: (settings: ApiKeySettings) => Promise<unknown>, apiKey?: ApiKey) {
    dialog.open(CloudAiApiKeysModal, () => {
      const { models, modelDevelopers } = catalogue.data
      return { apiKey, save, models, modelDevelopers }
    })
  }

  async function create(settings: ApiKeySettings) {
    const goal = store.keys.data.length ? 'ai-key-created' : 'first-ai-key-created'
    const secretKey = await store.createApiKey(settings)
    GoalTracker.reachGoal(goal)
    dialog.open(CloudAiApiKeysSecretModal, { secretKey }, { persistent: true })
  }

  return {
    dialog,
    openCreation() {
      if (store.keys.data.length >= API_KEY_LIMIT) showNotification({ type: 'warning', message: keyLimitText() })
      else openForm((settings) => tellOutcome(create(settings), t('API ключ успешно создан')))
    },
    openSettings(key: ApiKey) {
      openForm(async (settings) => {
        const saving = store.updateApiKey(key.id ?? '', editOf(settingsOf(key), settingsOf(settings)))
        if (await tellOutcome(saving, t('Настройки ключа сохранены'))) dialog.close()
      }, key)
    },
    openDeletion: (id: string) =>
      dialog.open(CloudAiApiKeysDeleteModal, {
        name: nameOf(id),
        action: () => tellOutcome(store.deleteApiKey(id), t('Ключ успешно удалён')),
      }),
    openDisabling: (id: string) =>
      dialog.open(CloudAiApiKeysDisableModal, {
        name: nameOf(id),
        action: () => tellOutcome(store.setApiKeyActive(id, false), t('Ключ успешно отключён')),
      }),
    enable: (id: string) => enabling.run(() => tellOutcome(store.setApiKeyActive(id, true), t('Ключ успешно включён'))),
  }
}

import { computed, ref } from 'vue'
import { useCustomerNotificationStore } from '@/session/notices'
import { useRunning } from '@/uikit/actions/useRunning'
import { useSettingsNotificationStore } from './settingsNotificationStore'

const telegramNotice = 'notification-telegram'

/** For a screen that shows the Telegram settings: it reads them anew, and knows which invitation is on display. */
export function useNotificationSettings() {
  const store = useSettingsNotificationStore()
  const notices = useCustomerNotificationStore()
  void store.loadSettings()

  const isForGroup = ref(false)
  const { isRunning, run } = useRunning()
  const notificationTelegramToggle = () =>
    run(async () => {
      const { isEnabled } = await store.setTelegramEnabled(!store.telegramSettings.isEnabled)
      await (isEnabled ? notices.disable(telegramNotice) : notices.enable(telegramNotice))
    })

  return {
    settings: store.settings,
    notificationTelegramSettings: computed(() => store.telegramSettings),
    isForGroup,
    inviteLink: computed(() => store.telegramSettings[isForGroup.value ? 'inviteLinkGroup' : 'inviteLinkPrivate']),
    isLoadingNotificationTelegramSettings: isRunning,
    notificationTelegramToggle,
  }
}

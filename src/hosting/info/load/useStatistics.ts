import { ref, shallowRef, watchEffect } from 'vue'
import { GlobalErrorHandler } from '@/core/errors/errorHandler'
import { t } from '@/core/text/i18n'
import { showNotification } from '@/uikit/feedback/notifications'

/** Asks anew when what `read` looks at changes. An overtaken request neither shows its figures nor tells its failure. */
export function useStatistics<Figures>(read: () => Promise<Figures> | undefined) {
  const figures = shallowRef<Figures>()
  const isLoading = ref(false)

  watchEffect(async (onCleanup) => {
    let isWanted = true
    onCleanup(() => (isWanted = false))
    const reading = read()
    figures.value = undefined
    isLoading.value = Boolean(reading)
    try {
      const reply = await reading
      if (isWanted) figures.value = reply
    } catch (error) {
      GlobalErrorHandler.ignoreUnlessThrowable(error)
      if (isWanted) showNotification({ type: 'error', message: t('Не удалось загрузить данные') })
    }
    if (isWanted) isLoading.value = false
  })
  return { figures, isLoading }
}

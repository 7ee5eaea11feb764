import { t } from '@/core/text/i18n'
import { usePageHead } from '@/uikit/browser/pageHead'

/** The browser's title of the registry's pages, which have an ending of their own. */
export function useRegistryHead(parts: () => (string | undefined)[]) {
  usePageHead(() => ({
    title: [...parts(), t('Облачные сервисы Zorun — Панель управления реестрами контейнеров')]
      .filter(Boolean)
      .join(' | '),
  }))
}

import { t } from '@/core/text/i18n'
import { usePageHead } from '@/uikit/browser/pageHead'

/** The browser's title of the section's pages. */
export const useLbHead = (parts: () => (string | undefined)[]) =>
  usePageHead(() => ({
    title: [...parts(), t('Облачные сервисы Zorun — Панель управления балансировщиками нагрузки')]
      .filter(Boolean)
      .join(' | '),
  }))

import { t } from '@/core/text/i18n'
import { usePageHead } from '@/uikit/browser/pageHead'

/** The browser's title of a cloud page: `useCloudHead(() => t('Проекты'))` puts it before that of the console. */
export function useCloudHead(title?: () => string | undefined) {
  usePageHead(() => ({
    title: [title?.(), t('Облачные сервисы Zorun — Панель управления виртуальными серверами VPS и Cloud MySQL')]
      .filter(Boolean)
      .join(' | '),
    description: t(
      'Эффективное управление виртуальными серверами (VPS) и облачными базами данных через панель управления Zorun. Быстрое развертывание и мониторинг.',
    ),
  }))
}

import { t } from '@/core/text/i18n'
import { usePageHead, type PageHead } from '@/uikit/browser/pageHead'

/**
 * The browser's title, "FTP-аккаунты | Панель управления хостингом", and the page's description:
 *
 *     useSectionHead(() => ({ title: t('FTP-аккаунты'), description: t('…') }))
 *
 * A title without that ending is `usePageHead`.
 */
export function useSectionHead(head: () => PageHead) {
  usePageHead(() => {
    const { title, description } = head()
    return { title: `${title} | ${t('Панель управления хостингом')}`, description }
  })
}

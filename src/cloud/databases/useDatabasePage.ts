/*
 * Gathers what the pages of one database share: the service's record, the window title, the
 * frame's props and the way out after a removal.
 */
import { useCloudHead, useCloudServicePage } from '@/cloud/console'
import { t } from '@/core/text/i18n'
import { isDatabaseService } from './model/service'

/** The database that the address names: `v-bind` what `frame` gives to `CloudServiceFrame`. */
export function useDatabasePage(title?: () => string) {
  const page = useCloudServicePage(isDatabaseService, { reloadsSilently: true })
  // Empty parts drop out, so without `title` there is no stray separator. Until the record has a
  // name, the general word stands in.
  useCloudHead(() => [title?.(), page.record?.display_name || t('База данных')].filter(Boolean).join(' | '))
  return {
    page,
    frame: () => ({ page, notFoundText: t('Такой облачной базы не существует') }),
    aroundRemoval: (removal: () => Promise<unknown>) => page.leaveAfter(removal, '/cloud'),
  }
}

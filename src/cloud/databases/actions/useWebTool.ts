import type { Service } from '@/service-definitions/cloud.v1'
import { useRunning } from '@/uikit/actions/useRunning'
import type { RowAction } from '@/uikit/lists/RowActions.vue'
import {
  databaseManageIsAvailable,
  getDatabaseServicePmaUrl,
  getDatabaseServiceWebuiUrl,
  isDatabaseServicePmaInstalling,
  isDatabaseServiceWebuiInstalling,
  isMysqlService,
} from '../model/service'

/** The action that opens a service's web tool; absent while the tool can't be used. */
export function useWebTool(open: Record<'phpMyAdmin' | 'Adminer', (url: string) => Promise<void>>) {
  const { isRunning, run } = useRunning()
  return (service: Service): RowAction | undefined => {
    const [title, url, isInstalling] = isMysqlService(service)
      ? (['phpMyAdmin', getDatabaseServicePmaUrl(service), isDatabaseServicePmaInstalling(service)] as const)
      : (['Adminer', getDatabaseServiceWebuiUrl(service), isDatabaseServiceWebuiInstalling(service)] as const)
    if (!url || isInstalling || !databaseManageIsAvailable(service)) return undefined
    return { title, icon: 'link-16-outlined', isRunning: isRunning.value, run: () => run(() => open[title](url)) }
  }
}

import { t } from '@/core/text/i18n'
import { useRunning } from '@/uikit/actions/useRunning'
import type { SphinxIndexItem } from '../indexItem'
import { useSphinxStore } from '../sphinxStore'
import { failAs, tellSuccess } from '../toasts'

/** What can be done alike with one index and with the selected ones. */
export function useIndexActions(indexes: () => SphinxIndexItem[]) {
  const store = useSphinxStore()
  const names = () => indexes().map(({ name }) => name)
  const { isRunning: isStarting, run } = useRunning()

  const startIndexing = () =>
    run(async () => {
      await store.startIndexing(names()).catch(failAs(t('Не удалось запустить индексацию')))
      tellSuccess(t('Индексация запущена'))
    })
  const switchSchedule = (enabled: boolean) =>
    store.updateSchedule(names(), { enabled }).catch(failAs(t('Не удалось изменить расписание индексации')))

  return { isStarting, startIndexing, switchSchedule }
}

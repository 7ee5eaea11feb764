import { alwaysFailsAs } from '@/core/errors/lostReply'
import { t } from '@/core/text/i18n'
import { useRunning } from '@/uikit/actions/useRunning'
import type { SphinxIndexItem } from '../indexItem'
import { useSphinxStore } from '../sphinxStore'
import { tellSuccess } from '../toasts'

/** What can be done alike with one index and with the selected ones. */
export function useIndexActions(indexes: () => SphinxIndexItem[]) {
  const store = useSphinxStore()
  const names = () => indexes().map(({ name }) => name)
  const { isRunning: isStarting, run } = useRunning()

  const startIndexing = () =>
    run(async () => {
      await store.startIndexing(names()).catch(alwaysFailsAs(t('Не удалось запустить индексацию')))
      tellSuccess(t('Индексация запущена'))
    })
  const switchSchedule = (enabled: boolean) =>
    store.updateSchedule(names(), { enabled }).catch(alwaysFailsAs(t('Не удалось изменить расписание индексации')))

  return { isStarting, startIndexing, switchSchedule }
}

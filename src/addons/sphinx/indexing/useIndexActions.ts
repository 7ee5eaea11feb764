import { attempt } from '@/core/changes/outcome'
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
      const failure = t('Не удалось запустить индексацию')
      await attempt(() => store.startIndexing(names()), { failure, hidesReason: true })
      tellSuccess(t('Индексация запущена'))
    })
  const switchSchedule = (enabled: boolean) =>
    attempt(() => store.updateSchedule(names(), { enabled }), {
      failure: t('Не удалось изменить расписание индексации'),
      hidesReason: true,
    })

  return { isStarting, startIndexing, switchSchedule }
}

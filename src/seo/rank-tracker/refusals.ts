import { accept, type RefusalTable } from '@/core/errors/refusals'
import { t } from '@/core/text/i18n'
import { generalFailure } from '@/seo'
import type { TrackerErrorCode, TrackerReply } from '@/service-definitions/rankTracker.v1'

const refusals = (): RefusalTable<TrackerErrorCode> => ({
  TRACKING_LIMIT_EXCEEDED: t('Превышен лимит ключевых слов'),
  KEYWORDS_ALREADY_ADDED: t('Указанное ключевое слово уже добавлено'),
  NO_ALLOWED_KEYWORDS: t('Нет доступных ключевых слов для запуска проверки позиций'),
  SOME_KEYWORD_ALREADY_RUNNING: t(
    'Для одного или нескольких ключевых слов проверка уже запущена. Дождитесь её завершения и попробуйте снова.',
  ),
  DOMAIN_NOT_TRACKING: t('Для домена отсутствуют данные отслеживания, по которым можно сформировать отчет'),
})

/** The data of a reply. Without them, or without the field that success brings, it is a refusal. */
export async function dataOf<Data>(request: Promise<TrackerReply<Data, TrackerErrorCode>>, proof?: keyof Data) {
  const data = accept(request, 'data', refusals(), generalFailure())
  if (proof) await accept(data, proof, {}, generalFailure())
  return data
}

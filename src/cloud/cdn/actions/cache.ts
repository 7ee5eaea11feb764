import { computed, ref } from 'vue'
import { warnsThat } from '@/core/errors/lostReply'
import { accept } from '@/core/errors/refusals'
import { t } from '@/core/text/i18n'
import type { CdnReply } from '@/service-definitions/cloudCdn.v1'
import { showNotification } from '@/uikit/feedback/notifications'

/** The field in which both cache dialogs take their paths. */
export function usePaths() {
  const text = ref('')
  return {
    text,
    paths: computed(() => text.value.split(/\s+/).filter(Boolean)),
    fieldAttrs: {
      placeholder: '/images/photo.jpg',
      maxlength: 30_000,
      rows: 4,
      autocapitalize: 'none',
      spellcheck: false,
    },
    isFilled: (typed: string) => !!typed || t('Поле не должно быть пустым'),
  }
}

/** A second full purge within a minute is refused, so who is told of a failure would take the first for failed too. */
export async function tellOutcome(request: Promise<CdnReply<string>>, success: string) {
  await accept(request, 'cdn', {}, t('Ошибка операции')).catch(
    warnsThat(() =>
      t('Ответ сервера не получен, но операция могла выполниться. Проверьте сайт, прежде чем повторять её'),
    ),
  )
  showNotification({ type: 'success', message: success })
}

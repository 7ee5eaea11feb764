import { computed, ref } from 'vue'
import { attempt } from '@/core/changes/outcome'
import { accept } from '@/core/errors/refusals'
import { t } from '@/core/text/i18n'
import type { CdnReply } from '@/service-definitions/cloudCdn.v1'
import { showNotification } from '@/uikit/feedback/notifications'

/** The field in which both cache dialogs take their paths. */
export function usePaths() {
  const text = ref('')
  // A browser copies the whole address of a file: with its host it would match nothing, and be told as purged.
  const toPath = (typed: string) => typed.replace(/^https?:\/\/[^/]+\/?/i, '/')
  const paths = computed(() => text.value.split(/\s+/).filter(Boolean).map(toPath))
  return {
    text,
    paths,
    fieldAttrs: {
      placeholder: '/images/photo.jpg',
      maxlength: 30_000,
      rows: 4,
      autocapitalize: 'none',
    },
    isFilled: () => paths.value.length > 0 || t('Поле не должно быть пустым'),
  }
}

/** A second full purge within a minute is refused: after a lost reply that would read as if the first had failed, too. */
export async function tellOutcome(request: Promise<CdnReply<string>>, success: string) {
  await attempt(() => accept(request, 'cdn', {}, t('Ошибка операции')), {
    doubt: t('Ответ сервера не получен, но операция могла выполниться. Проверьте сайт, прежде чем повторять её'),
  })
  showNotification({ type: 'success', message: success })
}

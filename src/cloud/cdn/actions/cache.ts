import { computed, ref } from 'vue'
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

export async function tellOutcome(request: Promise<CdnReply<string>>, success: string) {
  await accept(request, 'cdn', {}, t('Ошибка операции'))
  showNotification({ type: 'success', message: success })
}

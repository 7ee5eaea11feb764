import { computed, watch } from 'vue'
import { useFileUpload } from '@/core/transport/upload'
import { t } from '@/core/text/i18n'
import { useForm } from '@/uikit/fields/useForm'
import { useValidators } from '@/uikit/fields/validators'
import { useLetterStore } from './letterStore'

const longestText = 30_000

const without = (names: string[] = [], files: File[]) =>
  names.filter((name) => !files.some((file) => file.name === name))

interface Letter {
  subject: string
  text: string
}

/**
 * The form of a letter with files to the support: the first one of a ticket or a reply. `place` names it: what was typed
 * there stays until it is sent, or until `findSame`, the letters of the same words that the page shows, has a new one: then
 * only the answer was lost.
 */
export function useLetter(
  place: string,
  send: (letter: Letter & { attachments: string[] }) => Promise<unknown>,
  findSame: (letter: Letter) => { id: number }[],
) {
  const store = useLetterStore()
  const letter = store.open(place)
  const upload = useFileUpload()

  /** The names of files that a reload or a failed upload has taken away. The hint asks for them again. */
  const missing = computed(() => without(letter.files, upload.files.value))
  watch(upload.files, (files, before) => {
    const removed = before.filter((file) => !upload.lost.has(file))
    letter.files = [...new Set([...without(letter.files, removed), ...files.map(({ name }) => name)])]
  })
  const filesHint = computed(() =>
    missing.value.length ? t('Прикрепите заново: {0}', [missing.value.join(', ')]) : undefined,
  )

  const { validateRequired } = useValidators()
  const textRules = [
    validateRequired,
    (typed: string) =>
      typed.trim().length <= longestText ||
      t('Поле должно содержать не более {0} {1}', [longestText, t('символа|символов|символов', longestText)]),
  ]

  const form = useForm(async () => {
    if (upload.isFilesUploading.value || store.isOnItsWay(place)) return
    const files = upload.model.files.filter(({ hash, name }) => hash && name)
    const attachments = files.map(({ hash, name }) => `${hash}/${name}`)
    Object.assign(letter, { subject: letter.subject.trim(), text: letter.text.trim() })
    const known = findSame(letter).map(({ id }) => id)
    await store.deliver(place, known, ({ subject, text }) => send({ subject, text, attachments }))
    upload.removeAttachment()
  })
  /** Also when it was sent from an earlier visit to this page. */
  const isSending = computed(() => form.isSending || store.isOnItsWay(place))

  watch(
    () => {
      const sent = isSending.value ? undefined : store.unansweredAt(place)
      return sent && findSame(letter).some(({ id }) => !sent.known.includes(id))
    },
    (arrived) => {
      if (!arrived) return
      store.drop(place)
      upload.removeAttachment()
      form.reset()
    },
    { immediate: true },
  )

  return { form, letter, isSending, textRules, upload, filesHint }
}

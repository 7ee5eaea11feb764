import { nextTick, ref, type Ref } from 'vue'
import { useFileUpload } from '@/core/transport/upload'
import { t } from '@/core/text/i18n'
import { useRunning } from '@/uikit/actions/useRunning'
import { useValidators } from '@/uikit/fields/validators'

/** What the form of the widget set lets its owner do. */
interface Form {
  validate(): Promise<{ valid: boolean }>
  resetValidation(): void
}

const longestText = 30_000

/** A text with files to the support: the first one of a ticket or a reply. */
export function useLetter(form: Readonly<Ref<Form | null>>) {
  const text = ref('')
  const upload = useFileUpload()
  const { isRunning, run } = useRunning()

  const { validateRequired } = useValidators()
  const textRules = [
    validateRequired,
    (value: unknown) =>
      String(value ?? '').length <= longestText ||
      t('Поле должно содержать не более {0} {1}', [longestText, t('символа|символов|символов', longestText)]),
  ]

  /** Sends once what is complete; what was refused stays in the form. */
  const submit = (send: (letter: { text: string; attachments: string[] }) => Promise<unknown>) =>
    run(async () => {
      text.value = text.value.trim()
      await nextTick() // the rules are to see the trimmed text
      if (!(await form.value?.validate())?.valid || upload.isFilesUploading.value) return
      const files = upload.model.files.filter(({ hash, name }) => hash && name)
      await send({ text: text.value, attachments: files.map(({ hash, name }) => `${hash}/${name}`) })
      text.value = ''
      upload.removeAttachment()
      await nextTick()
      form.value?.resetValidation()
    })

  return { text, textRules, upload, isSending: isRunning, submit }
}

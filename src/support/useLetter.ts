import { ref } from 'vue'
import { useFileUpload } from '@/core/transport/upload'
import { t } from '@/core/text/i18n'
import { useForm } from '@/uikit/fields/useForm'
import { useValidators } from '@/uikit/fields/validators'

const longestText = 30_000

/** The form of a text with files to the support: the first one of a ticket or a reply. What was refused stays in it. */
export function useLetter(send: (letter: { text: string; attachments: string[] }) => Promise<unknown>) {
  const text = ref('')
  const upload = useFileUpload()

  const { validateRequired } = useValidators()
  const textRules = [
    validateRequired,
    (typed: string) =>
      typed.trim().length <= longestText ||
      t('Поле должно содержать не более {0} {1}', [longestText, t('символа|символов|символов', longestText)]),
  ]

  const form = useForm(async () => {
    if (upload.isFilesUploading.value) return
    const files = upload.model.files.filter(({ hash, name }) => hash && name)
    await send({ text: text.value.trim(), attachments: files.map(({ hash, name }) => `${hash}/${name}`) })
    text.value = ''
    upload.removeAttachment()
  })

  return { form, text, textRules, upload }
}

import type { Rule } from '@/uikit/fields/formField'
import type { Form } from '@/uikit/fields/useForm'

/** What the lists of phones and of e-mail addresses both take. */
export interface ContactListProps {
  form: Form
  /** Several persons are edited at once and their lists differ: the message stands in the list's place. */
  showDifferentData?: boolean
  differentDataMessage?: string
  disabled?: boolean
  /** For every entry. */
  rules?: Rule[]
  stPrefix: string
  /** Stands under the first row, whichever entry it concerns. */
  errorMessage?: string
  maxCount: number
}

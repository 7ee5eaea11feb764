import { watch } from 'vue'
import { readDrafts, writeDrafts } from '@/core/storage/drafts'
import { useCustomerStore } from '@/session/customer'
import { defineTopicStore } from '@/session/topicStore'

interface Letter {
  subject: string
  text: string
  /** The names of what is attached. The files themselves go with the page. */
  files?: string[]
}
interface Draft extends Letter {
  /** The text that a link has brought along. */
  given?: string
  /** What stood in the form when that link was followed. */
  earlier?: Draft
}

const isUntouched = ({ given, text }: Draft) => given !== undefined && given === text
const isTyped = (draft: Draft) => !isUntouched(draft) && (draft.subject + draft.text).trim() !== ''

/** Letters to the support that are being written. Each stays in its place until it has been sent. */
export const useLetterStore = defineTopicStore('letters', (topic) => {
  const { customer } = useCustomerStore()
  const drafts = topic.state<Record<string, Draft> | undefined>(() => undefined)
  const onTheirWay = topic.state(() => new Set<string>())

  watch(
    drafts,
    (all) => {
      if (all)
        writeDrafts(
          customer.getLogin(),
          Object.fromEntries(Object.entries(all).filter(([, draft]) => isTyped(draft) || draft.earlier)),
        )
    },
    { deep: true },
  )

  const turnTo = (draft: Draft, next: Draft = { subject: '', text: '' }) =>
    Object.assign(draft, { given: undefined, earlier: undefined, files: undefined }, next)

  /** `place` names the form. */
  function open(place: string): Letter {
    drafts.value ??= { ...readDrafts<Record<string, Draft>>(customer.getLogin()) } as Record<string, Draft>
    drafts.value[place] ??= { subject: '', text: '' }
    const draft = drafts.value[place]
    // What a link had brought was for that visit, unless it has been sent.
    if (isUntouched(draft) && !onTheirWay.value.has(place)) turnTo(draft, draft.earlier)
    return draft
  }

  /** A link brings a letter along: one that is being written waits until it is sent. Tells whether there is one. */
  function fill(letter: Draft, { subject, text }: Letter) {
    const isWritten = isTyped(letter)
    turnTo(letter, { subject, text, given: text, earlier: isWritten ? { ...letter } : letter.earlier })
    return isWritten
  }

  /** Goes on when the customer leaves the page; who comes back meanwhile can't send it twice. */
  async function deliver(place: string, send: (letter: Letter) => Promise<unknown>) {
    const draft = drafts.value![place]!
    const { subject, text } = draft
    onTheirWay.value.add(place)
    try {
      await send(draft)
      // A link that was followed meanwhile has put its letter on top.
      let sent: Draft | undefined = draft
      while (sent && (sent.subject !== subject || sent.text !== text)) sent = sent.earlier
      if (sent) turnTo(sent, sent.earlier)
    } finally {
      onTheirWay.value.delete(place)
    }
  }

  return { open, fill, deliver, isOnItsWay: (place: string) => onTheirWay.value.has(place) }
})

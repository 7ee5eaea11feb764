import { watch } from 'vue'
import { forgetDoubt } from '@/core/changes/outcome'
import { isRefusal } from '@/core/errors/refusals'
import { readDrafts, writeDrafts } from '@/core/storage/drafts'
import { useCustomerStore } from '@/session/customer'
import { defineTopicStore } from '@/session/topicStore'

interface Letter {
  subject: string
  text: string
  /** The names of what is attached. The files themselves go with the page. */
  files?: string[]
}
interface Sending {
  words: string
  /** The letters in these words that stood there before. */
  known: number[]
}
interface Draft extends Letter {
  /** The text that a link has brought along. */
  given?: string
  /** What stood in the form when that link was followed. */
  earlier?: Draft
  /** It has gone out in these words, and no answer has come, yet or at all. */
  sent?: Sending
}

/** What a link has brought, as it came or emptied since: nobody wants it kept. */
const isUntouched = ({ given, text }: Draft) => given !== undefined && (text === given || !text.trim())
const wordsOf = ({ subject, text, files }: Letter) =>
  JSON.stringify([subject.trim(), text.trim(), [...new Set(files)].sort()])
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
    Object.assign(draft, { given: undefined, earlier: undefined, files: undefined, sent: undefined }, next)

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

  /** The letter that stands there went out and may have arrived, although no answer has come. */
  function unansweredAt(place: string) {
    const letter = drafts.value?.[place] // a form that an account switch takes away still asks
    return letter && letter.sent?.words === wordsOf(letter) ? letter.sent : undefined
  }

  /**
   * Goes on when the customer leaves the page; who comes back meanwhile can't send it twice. `known` are the letters of these
   * words that have arrived before.
   */
  async function deliver(place: string, known: number[], send: (letter: Letter) => Promise<unknown>) {
    const draft = drafts.value![place]!
    const { subject, text } = draft
    draft.sent = unansweredAt(place) ?? { words: wordsOf(draft), known }
    onTheirWay.value.add(place)
    try {
      await send(draft)
      // A link that was followed meanwhile has put its letter on top.
      let sent: Draft | undefined = draft
      while (sent && (sent.subject !== subject || sent.text !== text)) sent = sent.earlier
      if (sent) turnTo(sent, sent.earlier)
    } catch (error) {
      // Refused, it has not arrived: an earlier letter of these words must not pass for it.
      if (isRefusal(error)) draft.sent = undefined
      throw error
    } finally {
      onTheirWay.value.delete(place)
    }
  }

  /** Empties the form of a letter that has arrived after all. */
  function drop(place: string) {
    const draft = drafts.value![place]!
    turnTo(draft, draft.earlier)
    forgetDoubt(`letter ${place}`) // it would hold up the next one
  }

  return { open, fill, deliver, unansweredAt, drop, isOnItsWay: (place: string) => onTheirWay.value.has(place) }
})

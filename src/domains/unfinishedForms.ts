import { defineTopicStore } from '@/session/topicStore'
import type { UnfinishedAdministrator } from './administrators/edit/useNewAdministrator'
import type { UnfinishedPerson } from './registration/person/usePersonDraft'

/** Typed, and left before it was sent: on the way back it stands in its form again. */
export const useUnfinishedForms = defineTopicStore('unfinishedForms', (topic) => ({
  registrant: topic.state<UnfinishedPerson | undefined>(() => undefined),
  administrator: topic.state<UnfinishedAdministrator | undefined>(() => undefined),
}))

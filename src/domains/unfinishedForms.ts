import { defineTopicStore } from '@/session/topicStore'
import type { UnfinishedAdministrator } from './administrators/edit/useNewAdministrator'
import type { UnfinishedPerson } from './registration/person/usePersonDraft'

interface UnfinishedForms {
  registrant?: UnfinishedPerson
  administrator?: UnfinishedAdministrator
}

/**
 * Typed, and left before it was sent: on the way back it stands in its form again. Each customer has a record of his own. A
 * page takes it as it opens, so that what it keeps as it goes, after a switch of accounts, is in nobody else's.
 */
export const useUnfinishedForms = defineTopicStore('unfinishedForms', (topic) => ({
  own: topic.state((): UnfinishedForms => ({})),
}))

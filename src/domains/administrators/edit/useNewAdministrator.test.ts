import { expect, test } from 'vitest'
import { nextTick } from 'vue'
import { fakeBackend } from '@/session/fakeBackend'
import { useDomainStore } from '../../domainStore'
import { useNewAdministrator } from './useNewAdministrator'

test('a sole trader who is chosen for a private domain keeps his taxpayer number', async () => {
  const person = { hash: '1', identity_document: { number: '345678' } }
  const trader = { ...person, hash: '2', taxpayer_number: '500100732259' }
  await fakeBackend({
    'domains.get_persons_list': [
      { fqdn: 'private.ru', person },
      { fqdn: 'trader.ru', person: trader },
    ],
  })
  const [current] = await useDomainStore().loadPersonControls()
  const draft = useNewAdministrator(() => current!, true)
  draft.choose('trader.ru')
  expect([draft.kind, draft.person.taxpayer_number]).toEqual(['SOLE_TRADER', '500100732259'])
})

test('contacts changed on another device are not brought back, and what was typed here stays', async () => {
  const name = 'domains.get_persons_list'
  const phones = (number: string) => [{ country_code: 'RU', number }]
  const person = {
    id: 1,
    hash: '1',
    is_normalized: 1,
    emails: ['old@a.ru'],
    phones: phones('+1'),
    last_name: 'Климова',
  }
  const backend = await fakeBackend({ [name]: [{ fqdn: 'a.ru', person }] })
  const store = useDomainStore()
  const [current] = await store.loadPersonControls()
  const draft = useNewAdministrator(() => current!, true)
  await nextTick()
  draft.write('last_name', 'Орлова')
  draft.person.phones = phones('+2')
  backend.answers[name] = [{ fqdn: 'a.ru', person: { ...person, emails: ['new@a.ru'], phones: phones('+3') } }]
  await store.personControlList.refresh()
  await draft.update()
  const typed = { last_name: 'Орлова', international_last_name: 'Orlova', phones: phones('+2') }
  expect(draft.person).toMatchObject({ ...typed, emails: ['new@a.ru'] })
  const reopened = useNewAdministrator(() => store.personControls[0]!, true, draft.getUnfinished())
  await nextTick()
  expect(reopened.person).toEqual(draft.person)

  backend.answers[name] = {} // an empty reply doesn't prove that nobody is left
  await draft.update()
  expect(store.personControls).toHaveLength(1)
})

import { expect, test } from 'vitest'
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

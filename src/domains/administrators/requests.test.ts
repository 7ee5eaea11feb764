import { expect, test } from 'vitest'
import { fakeBackend } from '@/session/fakeBackend'
import { useDomainStore } from '../domainStore'
import { saveContacts } from './requests'

test('contacts typed on a page left open do not go to a former administrator', async () => {
  const list = 'domains.get_persons_list'
  const heldBy = (id: number) => [{ id: 1, fqdn: 'shop.ru', person: { id, emails: ['old@mail.ru'] } }]
  const { answers, count } = await fakeBackend({ [list]: heldBy(1) })
  const controls = await useDomainStore().loadPersonControls()
  answers[list] = heldBy(2)
  await expect(saveContacts({ emails: ['new@mail.ru'] }, controls)).rejects.toThrow('Администратор домена сменился')
  expect(count('domains.update_persons_detail')).toBe(0)
})

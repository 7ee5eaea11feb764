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

test('an address that another device has added stays, and one that it has removed does not come back', async () => {
  const list = 'domains.get_persons_list'
  // Their phones differ, which must not matter to the addresses.
  const held = (...emails: string[]) =>
    [1, 2].map((id) => ({ id, fqdn: `shop${id}.ru`, person: { id, emails, phones: [{ number: `+7999000000${id}` }] } }))
  const { answers, requests } = await fakeBackend({
    [list]: held('a@mail.ru', 'b@mail.ru'),
    'domains.update_persons_detail': {},
  })
  const controls = await useDomainStore().loadPersonControls()
  answers[list] = held('a@mail.ru', 'there@mail.ru')
  await saveContacts({ emails: ['a@mail.ru', 'b@mail.ru', 'here@mail.ru'] }, controls)
  const sent = requests.find(({ name }) => name === 'domains.update_persons_detail')!.body as object
  expect(Object.values(sent)).toEqual(expect.arrayContaining(['a@mail.ru', 'there@mail.ru', 'here@mail.ru']))
  expect(Object.values(sent)).not.toContain('b@mail.ru')
})

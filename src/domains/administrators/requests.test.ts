import { expect, test } from 'vitest'
import { fakeBackend } from '@/session/fakeBackend'
import { useDomainStore } from '../domainStore'
import { saveContacts } from './requests'

const toEmail = (name: string) => `${name}@mail.ru`

test('contacts typed on a page left open do not go to a former administrator', async () => {
  const list = 'domains.get_persons_list'
  const heldBy = (id: number) => [{ id: 1, fqdn: 'shop.ru', person: { id, emails: ['old@mail.ru'] } }]
  const { answers, count } = await fakeBackend({ [list]: heldBy(1) })
  const controls = await useDomainStore().loadPersonControls()
  answers[list] = heldBy(2)
  await expect(saveContacts({ emails: ['new@mail.ru'] }, controls)).rejects.toThrow('Администратор домена сменился')
  expect(count('domains.update_persons_detail')).toBe(0)
})

test.each([
  [
    'is merged with what another device has changed',
    ['a', 'b'],
    ['a', 'b'],
    ['a', 'b', 'here'],
    ['a', 'there', 'here'],
  ],
  ['goes out as typed for domains whose lists differed', ['a'], ['b'], ['here'], ['here']],
])('an address list %s', async (_, one, other, typed, expected) => {
  const list = 'domains.get_persons_list'
  // Their phones differ, which must not matter to the addresses.
  const held = (...lists: string[][]) =>
    lists.map((names, index) => {
      const person = { id: index + 1, emails: names.map(toEmail), phones: [{ number: `+7999000000${index}` }] }
      return { id: index + 1, fqdn: `shop${index}.ru`, person }
    })
  const { answers, requests } = await fakeBackend({
    [list]: held(one, other),
    'domains.update_persons_detail': () => new Response(''), // success brings nothing
  })
  const controls = await useDomainStore().loadPersonControls()
  answers[list] = held(['a', 'there'], ['a', 'there'])
  await saveContacts({ emails: typed.map(toEmail) }, controls)
  const sent = requests.find(({ name }) => name === 'domains.update_persons_detail')!.body as object
  expect(Object.values(sent).filter((value) => String(value).includes('@'))).toEqual(expected.map(toEmail))
})

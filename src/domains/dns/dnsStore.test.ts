import { expect, test } from 'vitest'
import { fakeBackend } from '@/session/fakeBackend'
import { EMPTY_DOMAIN } from '../domainModel'
import { createRecord } from './dnsModel'
import { useDnsStore } from './dnsStore'

const txt = (TXTDATA: string) => createRecord('xn--41a', 'TXT', { TXTDATA })

async function open() {
  const backend = await fakeBackend({
    'dns.get_node_list': ({ fqdn }: { fqdn: string }) => [{ name: 'я', origin: fqdn }],
    'dns.get_all_records': [txt('kept'), txt('edited'), txt('removed elsewhere')],
    'dns.update_zone': { success: true, data: { records: [txt('stored')] } },
  })
  const store = useDnsStore()
  const [node] = await store.loadNodes({ fqdn: 'a.ru' })
  return { store, backend, node: node! }
}

test('a save keeps what was added and removed elsewhere', async () => {
  const { store, backend, node } = await open()
  backend.answers['dns.get_all_records'] = [txt('kept'), txt('edited'), txt('added elsewhere')]
  await store.updateZone(node, [txt('kept'), txt('new'), txt('removed elsewhere')])
  const sent = Object.entries(backend.requests.at(-1)!.body as object).filter(([name]) => name.includes('TXTDATA'))
  expect(sent.map(([, text]) => text)).toEqual(['kept', 'added elsewhere', 'new'])
  expect(store.nodes[0]!.records).toEqual([txt('stored')])
})

test.each([
  ['its records cannot be read', 'dns.get_all_records', { code: 'INTERNAL_ERROR' }],
  ['the same record was changed elsewhere', 'dns.get_all_records', [txt('kept'), txt('edited there')]],
  ['it was deleted meanwhile', 'dns.get_node_list', [{ name: '@', origin: 'a.ru' }]],
  ['the loaded zone is another', 'dns.get_node_list', [{ name: 'я', origin: 'b.ru' }]],
])('a node is not saved when %s', async (_, method, answer) => {
  const { store, backend, node } = await open()
  backend.answers[method] = answer
  await expect(store.updateZone(node, [txt('new')])).rejects.toThrow()
  expect(backend.count('dns.update_zone')).toBe(0)
})

test('a record whose reply is lost counts as added only when the zone has it', async () => {
  const { store, backend, node } = await open()
  backend.answers['dns.add_record'] = () => {
    throw new TypeError('Failed to fetch')
  }
  await expect(store.addRecord(node, txt('new'))).rejects.toThrow()
  backend.answers['dns.get_all_records'] = [txt('new')]
  await store.addRecord(node, txt('new'))
  expect(store.nodes[0]!.records).toEqual([txt('new')])
})

test('a reply with errors, even none, is a refusal; a new subzone replaces no old one', async () => {
  const { store, backend, node } = await open()
  backend.answers['dns.update_zone'] = { success: true, data: { records: [], errors: [] } }
  await expect(store.updateZone(node, [txt('new')])).rejects.toMatchObject({ errors: [] })
  await expect(store.addSubzone(node)).rejects.toThrow('Такая подзона уже добавлена')
  expect(store.nodes[0]!.records).toHaveLength(3)
})

test.each([
  [3001, 'не могут быть использованы', 'Что-то пошло не так'],
  [3002, 'необходимо продление', 'необходимо продление'],
  [undefined, 'Не удалось обновить', 'Что-то пошло не так'],
])('name servers refused with %s', async (code, onUpdate, onDelegation) => {
  const refusal = { data: { errors: code && [{ code }] } }
  await fakeBackend({ 'dns.update_ns': refusal, 'dns.delegate_zorun': refusal })
  await expect(useDnsStore().updateDomainNS(EMPTY_DOMAIN, [])).rejects.toThrow(onUpdate)
  await expect(useDnsStore().delegateToZorun(EMPTY_DOMAIN)).rejects.toThrow(onDelegation)
})

import { describe, expect, it } from 'vitest'
import { reactive, ref } from 'vue'
import { useDeepSearch, type SearchKeys } from './deepSearch'

const servers = [
  {
    id: 1,
    name: 'Wise Otter',
    status: 'on',
    addresses: [{ ip: '10.0.0.1' }, { ip: '10.0.0.2' }, { ip: '192.168.7.1' }],
  },
  { id: 2, name: 'On duty', status: 'off', addresses: [{ ip: '192.168.7.2' }, { ip: '10.0.0.1' }] },
  { id: 3, name: 'Spare', status: 'on ', addresses: [], owner: { login: 'anna' } },
]
const keys: SearchKeys = {
  name: {},
  status: { strategy: 'exact' },
  owner: { keys: { login: { strategy: 'exact' } } },
  addresses: { type: 'array', keys: { ip: { strategy: 'starts_with' } } },
}

describe('useDeepSearch', () => {
  const find = (text: string, options = {}) => useDeepSearch(text, servers, { keys }, options).value

  it.each([
    ['  ', [1, 2, 3]],
    ['ON', [1, 2]], // exactly the status "on", and inside the name "On duty"; "on " is another status
    ['wsot', [1]],
    ['wsto', []],
    ['anna', [3]],
    ['192.168', [2, 1]],
    ['168', []],
  ])('finds %j', (text, ids) => expect(find(text).map(({ id }) => id)).toEqual(ids))

  it('keeps of each record only the children that match in that record', () => {
    expect(find('192').map(({ addresses }) => addresses)).toEqual([[{ ip: '192.168.7.2' }], [{ ip: '192.168.7.1' }]])
    expect(find('wise')[0].addresses).toHaveLength(3)
    expect(servers[0].addresses).toHaveLength(3)
  })

  it('counts the letters of a prefix', () => expect(find('19', { minPrefixLength: 3 })).toEqual([]))

  it('follows the typed text and a new list, not changes inside the list', () => {
    const [search, items] = [ref('spare'), ref([...servers])]
    const found = useDeepSearch(search, items, { keys })
    expect(found.value).toHaveLength(1)
    items.value.push({ ...servers[2], id: 4 })
    expect(found.value).toHaveLength(1)
    items.value = [...items.value]
    expect(found.value).toHaveLength(2)
    search.value = 'duty'
    expect(found.value.map(({ id }) => id)).toEqual([2])
    items.value[1].status = 'blocked'
    expect(found.value[0].status).toBe('blocked')
  })

  it('refuses a strategy for a list', () => {
    const wrong = () => useDeepSearch('', reactive([]), { keys: { tags: { type: 'array', strategy: 'exact' } } })
    expect(wrong).toThrow('[useDeepSearch] strategy not allowed on type "array" at "root.tags"')
  })
})

/*
 * Checks filtering, sorting, paging and the refusal codes of paginateList on three entries. Wanted
 * numbers are positions in that list, and a wanted string is a refusal.
 */
import { expect, test } from 'vitest'
import type { PageRequest } from '@/service-definitions/registry.v1'
import { paginateList } from './lists'

/**
 * The third entry has no pinned field, which lets pinned="" match it. Two sizes are equal, so
 * their order shows that ties keep their place in both directions.
 */
const entries = [
  { name: 'team/abc-tools', size: '1000', pinned: true },
  { name: 'ABC', size: '900', pinned: false },
  { name: 'a "b" AND c', size: '900' },
]
const list = { fields: ['name', 'size', 'pinned'], sortKeys: ['size'], defaultSort: 'size', largestPage: 50 }

test.each<[PageRequest, number[] | string]>([
  [{}, [1, 2, 0]],
  [{ sort: 'size desc' }, [0, 1, 2]],
  [{ offset: '1', limit: '1' }, [2]],
  [{ filter: 'name : "Abc"' }, [1, 0]],
  [{ filter: 'name="abc"' }, [1]],
  [{ filter: 'name:"\\"b\\" AND"' }, [2]],
  [{ filter: 'pinned=true pinned=""' }, [2, 0]],
  [{ filter: 'pinned=true OR pinned=false AND size="900"' }, [1]],
  [{ filter: 'name:"a" AND ' }, 'INVALID_FILTER'],
  [{ filter: '(name:"a")' }, 'INVALID_FILTER'],
  [{ filter: 'name:"\\q"' }, 'INVALID_FILTER'],
  [{ filter: 'owner="a"' }, 'INVALID_FILTER'],
  [{ limit: '0' }, 'INVALID_PAGINATION'],
  [{ limit: '51' }, 'INVALID_PAGINATION'],
  [{ sort: 'size DESC' }, 'INVALID_SORT'],
])('%j gives %j', (request, wanted) => {
  const page = paginateList(entries, request, list)
  // Finding positions by indexOf needs the very same objects back, not copies.
  expect(typeof page === 'string' ? page : page.items.map((item) => entries.indexOf(item))).toEqual(wanted)
})

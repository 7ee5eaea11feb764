import { expect, test } from 'vitest'
import { readWhole } from './readWhole'

test.each([0, 99, 100, 101, 250])('a list of %i records is read to its end', async (totalCount) => {
  const records = Array.from({ length: totalCount }, (_, id) => id)
  const read = async ({ offset, limit }: { offset: number; limit: number }) => ({
    items: records.slice(offset, offset + limit),
    totalCount,
  })
  expect(await readWhole(read)).toEqual(records)
})

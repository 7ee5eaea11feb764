import { expect, test } from 'vitest'
import { forgetDrafts, linkDrafts, readDrafts, writeDrafts } from './drafts'

test('drafts wait in each account to which the customer has switched, and are gone for anybody else', () => {
  const letter = { letter: 'long' }
  linkDrafts({ from: 'first', to: 'linked' })
  expect(readDrafts('linked')).toEqual({})
  writeDrafts('linked', letter)
  expect(readDrafts('first')).toEqual({}) // that session has ended, and he signs in with his own login
  linkDrafts({ from: 'first', to: 'linked' })
  expect(readDrafts('linked')).toEqual(letter)

  linkDrafts({ from: 'stranger', to: 'linked' })
  expect(readDrafts('linked')).toEqual({})
  writeDrafts('linked', letter)
  expect(readDrafts('another')).toEqual({})
  expect(sessionStorage).toHaveLength(0)

  writeDrafts('first', letter)
  forgetDrafts()
  expect(sessionStorage).toHaveLength(0)
})

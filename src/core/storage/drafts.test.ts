import { expect, test } from 'vitest'
import { expectOtherAccount, forgetDrafts, readDrafts, writeDrafts } from './drafts'

test('drafts wait for who has switched to a linked account, and are gone for anybody else', () => {
  writeDrafts('first', { letter: 'long' })
  expectOtherAccount(true)
  expect(readDrafts('linked')).toEqual({})
  writeDrafts('linked', { letter: 'short' })
  expectOtherAccount(true)
  expect(readDrafts('first')).toEqual({ letter: 'long' })
  expectOtherAccount(false)
  expect(readDrafts('stranger')).toEqual({})
  expect(sessionStorage).toHaveLength(0)

  writeDrafts('first', { letter: 'long' })
  expectOtherAccount(true)
  readDrafts('linked')
  forgetDrafts()
  expect(sessionStorage).toHaveLength(0)
})

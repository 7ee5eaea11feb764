/*
 * Checks how a reply or an older panel's code becomes an error the customer can read.
 * `RefusalError` picks the text from a table, and the helpers around a request decide whether
 * there is a refusal at all. One small table serves most cases, so the expected messages can be
 * read off it.
 */
import { expect, test } from 'vitest'
import { AjaxJClientRequestError, AppError } from './errors'
import { accept, acceptState, panelCode, RefusalError, unlessRefused } from './refusals'

const table = { LIMIT: 'Too many', TAKEN: { text: 'Taken', advice: 'Try another', field: 'login' }, 0: 'Zero' }
const general = new AppError().message

// Code 0 must find its text although it is falsy, and `constructor` must not find the property
// that plain objects inherit. Codes without an entry get the general text.
test.each([
  [{ code: 'LIMIT' }, 'Too many', undefined],
  ['TAKEN', 'Taken. Try another', 'login'],
  [0, 'Zero', undefined],
  [{ code: 'NEW' }, general, undefined],
  ['constructor', general, undefined],
  [undefined, general, undefined],
])('the refusal %j is told as "%s"', (refusal, message, field) => {
  expect(new RefusalError<string | number>(refusal, table)).toMatchObject({ message, field })
})

test('accepted is what brings what success brings', async () => {
  const answer = (reply: { account?: string; left?: number; done?: boolean; error?: { code: 'LIMIT' } }) =>
    Promise.resolve(reply)
  expect(await accept(answer({ account: 'one' }), 'account', table)).toBe('one')
  // Zero is a result: undefined, null and false alone count as nothing brought.
  expect(await accept(answer({ left: 0 }), 'left')).toBe(0)
  await expect(accept(answer({ error: { code: 'LIMIT' } }), 'account', table)).rejects.toThrow('Too many')
  await expect(accept(answer({ done: false }), 'done', table, 'Not done')).rejects.toThrow('Not done')
  // Even a missing reply ends as a refusal, not as a TypeError from reading its field.
  await expect(accept(Promise.resolve(undefined), 'done' as never)).rejects.toBeInstanceOf(RefusalError)
  const named = (error?: { code: string }) => new Error(`Refused: ${error?.code}`)
  await expect(accept(answer({ error: { code: 'LIMIT' } }), 'account', named)).rejects.toThrow('Refused: LIMIT')
  expect(await acceptState(answer({ done: false }), 'done')).toBe(false)
  // With neither a state nor an error the switch may have been made, hence `isUnclear`; `false` by
  // itself is a valid state.
  await expect(acceptState(answer({}), 'done')).rejects.toMatchObject({ isUnclear: true })
  await expect(acceptState(answer({ done: false, error: { code: 'LIMIT' } }), 'done', table)).rejects.toThrow(
    'Too many',
  )
  expect(await unlessRefused(answer({}))).toEqual({})
  await expect(unlessRefused(answer({ error: { code: 'LIMIT' } }), table)).rejects.toThrow('Too many')
  await expect(unlessRefused(Promise.resolve({ success: false }), {}, 'Not done')).rejects.toThrow('Not done')
})

test('of a code of the older panel the table makes a refusal, a function one of any', async () => {
  const refused = (error_code: unknown) => Promise.reject(new AjaxJClientRequestError({ body: { error_code } }))
  const known = panelCode({ 12: 'Too late' })
  // The code comes as text and is turned into a number before the table is asked, so '12' finds
  // the key 12. 13 has no entry, and the original error goes on.
  await expect(refused('12').catch(known)).rejects.toThrow('Too late')
  await expect(refused(13).catch(known)).rejects.toBeInstanceOf(AjaxJClientRequestError)
  const any = panelCode((code) => new RefusalError(code))
  // 'MOVING' is no number: the function is called with NaN and still makes the error.
  await expect(refused('MOVING').catch(any)).rejects.toBeInstanceOf(RefusalError)
  await expect(Promise.reject(new TypeError()).catch(any)).rejects.toBeInstanceOf(TypeError)
})

import { expect, test } from 'vitest'
import { AppError } from './errors'
import { RefusalError } from './refusals'

const table = { LIMIT: 'Too many', TAKEN: { text: 'Taken', advice: 'Try another', field: 'login' }, 0: 'Zero' }
const general = new AppError().message

test.each([
  [{ code: 'LIMIT' }, 'Too many', undefined],
  ['TAKEN', 'Taken\nTry another', 'login'],
  [0, 'Zero', undefined],
  [{ code: 'NEW' }, general, undefined],
  ['constructor', general, undefined],
  [undefined, general, undefined],
])('the refusal %j is told as "%s"', (refusal, message, field) => {
  expect(new RefusalError<string | number>(refusal, table)).toMatchObject({ message, field })
})

import { expect, test, vi } from 'vitest'
import { knownThenFresh } from './knownThenFresh'

const shownFor = async (known: () => Promise<string>, fresh: () => Promise<string>) => {
  const apply = vi.fn<(reply: string) => void>()
  const end = await knownThenFresh(({ disableCache }) => (disableCache ? fresh() : known()), apply).catch(
    () => 'failed',
  )
  await new Promise((resolve) => setTimeout(resolve, 20))
  return [...apply.mock.calls.flat(), end]
}
const late = (reply: string) => () => new Promise<string>((resolve) => setTimeout(() => resolve(reply), 10))

test('what is kept shows first, never last', async () => {
  expect(await shownFor(async () => 'kept', late('true'))).toEqual(['kept', 'true', undefined])
  expect(await shownFor(late('kept'), async () => 'true')).toEqual(['true', undefined])
  expect(
    await shownFor(
      async () => 'kept',
      () => Promise.reject(new Error()),
    ),
  ).toEqual(['kept', 'failed'])
})

import { afterEach, expect, it } from 'vitest'
import { settings } from '@/config'
import { fakeBackend } from '@/session/fakeBackend'
import { useDadataStore } from './dadataStore'
import { SuggestionBound, SuggestionKind } from './suggestions'

const companies = [{ value: 'gone', data: { state: { status: 'LIQUIDATED' } } }, { value: 'alive' }]
const backend = () => fakeBackend({ '/suggestions/api/4_1/rs/suggest/party': { suggestions: companies } })
afterEach(() => Object.assign(settings, { DADATA_API_KEY: '' }))

it('asks nobody without a key', async () => {
  const { requests } = await backend()
  expect(await useDadataStore().fetchOnePartySettings('7801234564')).toEqual({})
  expect(requests).toEqual([])
})

it('sends its key in place of the session, and leaves out liquidated companies', async () => {
  Object.assign(settings, { DADATA_API_KEY: 'abc' })
  const { requests } = await backend()
  const found = await useDadataStore().fetchDadata(SuggestionKind.Inn, 'wind', 3, { toBound: SuggestionBound.City })
  expect(found).toEqual([{ value: 'alive' }])
  expect(requests[0]!.headers.get('authorization')).toBe('Token abc')
  expect(requests[0]!.body).toEqual({ query: 'wind', count: 3, language: 'ru', to_bound: { value: 'city' } })
  expect(await useDadataStore().fetchQuery('wind', 3)).toHaveLength(2)
})

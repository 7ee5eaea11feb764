import { defineStore } from 'pinia'
import { originOf, settings } from '@/config'
import { createServiceClient } from '@/core/transport/clients'
import { spareOptions } from '@/core/transport/requestPresets'
import { formatSuggestionAddress, SuggestionKind, type Suggestion, type SuggestionBound } from './suggestions'

interface SuggestionOptions {
  /** E.g. `[{ country_iso_code: 'KZ' }]`. */
  locations?: Record<string, string>[]
  fromBound?: SuggestionBound
  toBound?: SuggestionBound
  type?: string
  signal?: AbortSignal
}

/** The service of suggestions is asked only where the deployment has a key for it. */
export const hasSuggestions = () => Boolean(settings.DADATA_API_KEY)

async function requestSuggestions(kind: SuggestionKind, query: string, count: number, options: SuggestionOptions) {
  if (!hasSuggestions()) return []
  const { locations, fromBound, toBound, type, signal } = options
  const reply = await createServiceClient<{ suggestions?: Suggestion[] } | undefined>(
    `${originOf(settings.suggestionsOrigin)}/suggestions/api/4_1/rs/suggest/${kind}`,
    {
      method: 'POST',
      body: JSON.stringify({
        query,
        count,
        language: 'ru', // of the answer, which goes into Russian papers whatever the panel's language
        locations,
        from_bound: fromBound && { value: fromBound },
        to_bound: toBound && { value: toBound },
        type,
      }),
      headers: {
        Accept: 'application/json',
        'Content-Type': 'application/json',
        Authorization: `Token ${settings.DADATA_API_KEY}`,
      },
      cacheable: false,
      retry: false,
      invalidateCache: false,
      ...spareOptions(),
      signal,
    },
  )
  return reply?.suggestions ?? []
}

/** Suggestions are a convenience: callers take a failure for an empty list and never let it reach the error handler. */
export const useDadataStore = defineStore('dadata', () => {
  /** Leaves out liquidated companies. */
  async function fetchDadata(kind: SuggestionKind, query: string, count: number, options: SuggestionOptions = {}) {
    const found = await requestSuggestions(kind, query, count, options)
    return found.filter(({ data }) => data?.state?.status !== 'LIQUIDATED')
  }

  /** Companies by name or taxpayer number. */
  const fetchQuery = (query: string, count: number, signal?: AbortSignal) =>
    requestSuggestions(SuggestionKind.Inn, query, count, { signal })

  const fetchOneParty = async (query: string, signal?: AbortSignal): Promise<Suggestion> =>
    (await fetchQuery(query, 1, signal))[0] ?? {}

  async function fetchOnePartySettings(query: string, signal?: AbortSignal) {
    const company = await fetchOneParty(query, signal)
    const { data } = company
    return data ? { okved: data.okved, ogrn: data.ogrn, address: formatSuggestionAddress(company) } : {}
  }

  return { fetchDadata, fetchQuery, fetchOneParty, fetchOnePartySettings }
})

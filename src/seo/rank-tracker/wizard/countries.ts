import type { TrackerCountry } from '@/service-definitions/rankTracker.v1'

/** Their ids differ from one search engine to the other. */
const favourites = ['Россия', 'Беларусь', 'Казахстан'] // ru only

const named = (countries: TrackerCountry[], name?: string) =>
  countries.find(({ names }) => names?.some(({ language, value }) => language === 'LANGUAGE_RU' && value === name))

export const favouriteCountries = (countries: TrackerCountry[]) =>
  favourites.flatMap((name) => named(countries, name) ?? [])

export const defaultCountry = (countries: TrackerCountry[]) => named(countries, favourites[0]) ?? countries.at(0)

/** The outside service that knows companies, banks and addresses. The query "403" is refused, as a spent quota would be. */
import { suggestionsKey } from '../account/suggestionsKey'
import { implementOpenPath } from '../server/implement'

/**
 * Both value fields hold the same line, such as "г Москва, ул Мясницкая, д 26". The city doubles
 * as the region, and the postal code may be null.
 */
const address = (postal_code: string | null, city: string, street_with_type: string, house: string) => {
  const city_with_type = `г ${city}`
  const value = `${city_with_type}, ${street_with_type}, д ${house}`
  const place = { region: city, region_with_type: city_with_type, city, city_with_type, street_with_type, house }
  return { value, unrestricted_value: value, data: { postal_code, country_iso_code: 'RU', ...place } }
}
const addresses = [
  address('190000', 'Санкт-Петербург', 'ул Почтамтская', '9'),
  address('101000', 'Москва', 'ул Мясницкая', '26'),
  address('101000', 'Москва', 'ул Маросейка', '4'),
  address(null, 'Тверь', 'ул Новая', '1'),
]

/**
 * place is an index into addresses, read as soon as the company is made, so that list has to be
 * defined first and keep its order.
 */
const company = (name: string, inn: string, kpp: string | null, place: number, status = 'ACTIVE') => ({
  value: name,
  unrestricted_value: name,
  data: {
    inn,
    kpp,
    ogrn: `102${inn}`,
    okved: '62.01',
    name: { short_with_opf: name },
    management: { name: 'Лосев Иван Петрович' },
    address: addresses[place],
    state: { status },
  },
})
const companies = [
  company('ООО «Северный ветер»', '7801234564', '780101001', 0),
  company('ООО «Северная звезда»', '7701234560', '770101001', 1, 'LIQUIDATED'),
  company('ИП Северов Пётр Ильич', '500100732259', null, 3),
]

/**
 * The account ends in the last three digits of the bic: 044525901 gives an ending of 901.
 */
const bank = (name: string, bic: string) => ({
  value: name,
  unrestricted_value: name,
  data: { bic, name: { full: null, payment: name }, correspondent_account: `30101810400000000${bic.slice(-3)}` },
})
const banks = [bank('АО «Первый речной банк»', '044525901'), bank('ПАО «Банк Заречье»', '044030902')]

/**
 * The keys are the values {kind} can take in the path.
 */
const known: Record<string, object[] | undefined> = { address: addresses, party: companies, bank: banks }

export default implementOpenPath('POST', '/suggestions/api/4_1/rs/suggest/{kind}', ({ kind }, _, call) => {
  const { query, count } = JSON.parse(call.raw.toString()) as { query: string; count: number }
  if (call.headers.authorization !== `Token ${suggestionsKey}` || query === '403') return call.fail(403)
  // Splits at spaces and commas. An empty query becomes one empty word, which fits every entry.
  const words = query.toLowerCase().split(/[\s,]+/)
  // Every word must occur somewhere in the entry's JSON, in any order, so a company is also found
  // by its inn or its city. Field names are part of that text and match too.
  const fits = (entry: object) => words.every((word) => JSON.stringify(entry).toLowerCase().includes(word))
  // An unlisted kind gives undefined here instead of an empty list.
  return { suggestions: known[String(kind)]?.filter(fits).slice(0, count) }
})

/**
 * Filters for the lists of the cloud's back ends. Every text is written as a JSON string, so nothing that comes from the
 * address bar or a search field can change the query. Keys are ours, never the customer's.
 *
 * `allOf(equals('project_id', id), search(['display_name', 'ip'], text), oneOf('region', regions))`
 */

type Value = string | number | boolean
/** An empty or absent term asks nothing and is left out. */
type Term = string | false | undefined

const compare = (operator: string) => (key: string, value: Value) => `${key}${operator}${JSON.stringify(value)}`

export const equals = compare('=')
export const notEquals = compare('!=')
export const contains = compare(':')
export const atLeast = compare('>=')
export const atMost = compare('<=')

/** Whether the word joins the term itself, rather than standing in one of its texts or brackets. */
function isJoinedBy(word: string, term: string) {
  let bare = term.replace(/"(?:[^"\\]|\\.)*"/g, '')
  while (/\([^()]*\)/.test(bare)) bare = bare.replace(/\([^()]*\)/g, '')
  return bare.includes(` ${word} `)
}

function join(word: string, other: string, terms: Term[]) {
  const present = terms.filter((term): term is string => !!term)
  return present.map((term) => (present.length > 1 && isJoinedBy(other, term) ? `(${term})` : term)).join(` ${word} `)
}

/** Both set the brackets that their terms need. */
export const allOf = (...terms: Term[]) => join('AND', 'OR', terms)
export const anyOf = (...terms: Term[]) => join('OR', 'AND', terms)

/** Mind that without values nothing is asked, and so everything is found. */
export const oneOf = (key: string, values: readonly Value[]) => anyOf(...values.map((value) => equals(key, value)))

/** The text in any of the fields; nothing for an empty text. */
export const search = (keys: readonly string[], text: string) =>
  text ? anyOf(...keys.map((key) => contains(key, text))) : ''

import { adjectives, nouns } from './words'

type Words = readonly string[]

const pick = (words: Words) => words[Math.floor(Math.random() * words.length)]
const shortest = (words: Words) => Math.min(...words.map((word) => word.length))

/** "Quiet Lake", or "quiet-lake" as a slug: what a create form opens with. Empty when no pair is short enough. */
export function generateDefaultName(
  maxLength = Infinity,
  [first, second]: readonly [adjectives: Words, nouns: Words] = [adjectives, nouns],
  slug = false,
) {
  if (!first.length || !second.length || maxLength < shortest(first) + 1 + shortest(second)) return ''
  let name: string
  do name = `${pick(first)} ${pick(second)}`
  while (name.length > maxLength)
  return slug ? name.toLowerCase().replace(/\s+/g, '-') : name
}

import { transliterate } from '@/uikit/text/transliterate'

const maxLength = 63

/** A name may not end with a sign, not even after it has been cut. */
const cutTo = (name: string, length: number) => name.slice(0, length).replace(/[-._]+$/, '')

/** The number of the last namesake: 1 for the name itself, 0 where it is free. */
function lastNumber(name: string, slugs: string[]) {
  const numberIn = (slug: string) => (slug === name ? 1 : Number(/^-(\d+)$/.exec(slug.slice(name.length))?.[1] ?? 0))
  return Math.max(0, ...slugs.filter((slug) => slug.startsWith(name)).map(numberIn))
}

/** The part of a new bucket's name behind `prefix`: from the storage's name, and unlike any of the `slugs`. */
export function deriveBucketName(displayName: string, prefix: string, slugs: string[]) {
  const room = maxLength - prefix.length
  const words = transliterate(displayName.replace(prefix, '').toLowerCase())
  const name = cutTo(words.replace(/[\s\p{Pd}]+/gu, '-').replace(/^-/, ''), room)

  let unique = name
  let number = lastNumber(prefix + name, slugs)
  while (number && (unique === name || slugs.includes(prefix + unique))) {
    const suffix = `-${++number}`
    unique = cutTo(name, room - suffix.length) + suffix
  }
  return unique
}

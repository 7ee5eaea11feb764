import { Schemas, translate } from 'iuliia'

const toLatin = (text: string) => translate(text, Schemas.get('icao_doc_9303'))

/** Russian letters in Latin ones, as passports write them; a word in capitals keeps them. All other characters stay. */
export const transliterate = (text: string) =>
  toLatin(text.replace(/[А-ЯЁ]{2,}/g, (word) => toLatin(word).toUpperCase())) // ru only

/** Letters that neither Russian has nor a mark on a Latin letter makes. */
const otherLetters: Partial<Record<string, string>> = {
  ...{ і: 'i', ї: 'i', є: 'ie', ґ: 'g', ў: 'u' }, // ru only
  ...{ ә: 'a', ғ: 'g', қ: 'k', ң: 'n', ө: 'o', ұ: 'u', ү: 'u', һ: 'h', җ: 'zh', ҙ: 'z', ҡ: 'k', ҫ: 's' }, // ru only
  ...{ ҳ: 'h', ҷ: 'j', ј: 'j', љ: 'lj', њ: 'nj', ђ: 'd', ћ: 'c', џ: 'dz', ѕ: 'dz' }, // ru only
  ...{ ß: 'ss', æ: 'ae', œ: 'oe', ø: 'o', ł: 'l', đ: 'd', ð: 'd', þ: 'th', ı: 'i', ə: 'a' },
  ...{ '№': 'No', '–': '-', '—': '-', '’': "'", '«': '"', '»': '"' },
}
function toOtherLatin(letter: string) {
  const small = letter.toLowerCase()
  // Without its mark it may be a Russian letter, whose turn comes later.
  const latin = otherLetters[small] ?? small.normalize('NFD').replace(/\p{M}/gu, '')
  return small === letter ? latin : latin.charAt(0).toUpperCase() + latin.slice(1)
}

/** Also the letters of neighbouring alphabets, and Latin ones without their marks: a registry takes plain letters only. */
export const toLatinLetters = (text: string) =>
  transliterate(text.normalize('NFC').replace(/[^\0-\x7Eа-яё]/gi, toOtherLatin)) // ru only
    .normalize('NFD')
    .replace(/\p{M}/gu, '')

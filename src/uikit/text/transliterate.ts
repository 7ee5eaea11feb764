import { Schemas, translate } from 'iuliia'

const toLatin = (text: string) => translate(text, Schemas.get('icao_doc_9303'))

/** Russian letters in Latin ones, as passports write them; a word in capitals keeps them. All other characters stay. */
export const transliterate = (text: string) =>
  toLatin(text.replace(/[А-ЯЁ]{2,}/g, (word) => toLatin(word).toUpperCase())) // ru only

import createTransliterator from 'cyrillic-to-translit-js'

const transliterator = createTransliterator()

/** A Russian name in Latin letters, for readers of the English interface. */
export const transliterate = (text: string) => transliterator.transform(text)

import { readLine } from '@/uikit/fields/typed'

/** Of a table's row the first cell with a word in it: the others hold numbers, such as how often it is searched for. */
const wordsIn = (row: string) => row.split('\t').find((cell) => /\p{L}/u.test(cell)) ?? row

/**
 * Each is paid for, and search engines make no difference between capitals, nor between blanks: repeats go, and so does what is
 * `tracked` already.
 */
export function parseKeywords(text: string, tracked: string[] = []) {
  const known = new Set(tracked.map((keyword) => readLine(keyword).toLowerCase()))
  return text
    .split('\n')
    .flatMap((row) => wordsIn(row).split(','))
    .map(readLine)
    .filter((keyword) => {
      const isNew = !known.has(keyword.toLowerCase())
      known.add(keyword.toLowerCase())
      return isNew && keyword
    })
}

/**
 * Spreadsheets save "Unicode text" as UTF-16, which begins with a mark. Cyrillic in Windows-1251 is hardly ever valid UTF-8;
 * guessing by letter counts fails on lists this short.
 */
export function decodeKeywordFile(bytes: ArrayBuffer) {
  const mark = String(new Uint8Array(bytes.slice(0, 2)))
  if (mark === '255,254') return new TextDecoder('utf-16le').decode(bytes)
  if (mark === '254,255') return new TextDecoder('utf-16be').decode(bytes)
  try {
    return new TextDecoder('utf-8', { fatal: true }).decode(bytes)
  } catch {
    return new TextDecoder('windows-1251').decode(bytes)
  }
}

/** Repeats stay: whether they count is for the back end to say. */
export const parseKeywords = (text: string) =>
  text
    .split(/[\n,]+/)
    .map((keyword) => keyword.trim())
    .filter(Boolean)

/** Cyrillic in Windows-1251 is hardly ever valid UTF-8; guessing by letter counts fails on lists this short. */
export function decodeKeywordFile(bytes: ArrayBuffer) {
  try {
    return new TextDecoder('utf-8', { fatal: true }).decode(bytes)
  } catch {
    return new TextDecoder('windows-1251').decode(bytes)
  }
}

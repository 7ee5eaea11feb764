/** Each is paid for, and search engines make no difference between capitals and small letters: repeats go. */
export function parseKeywords(text: string) {
  const known = new Set<string>()
  return text
    .split(/[\n,]+/)
    .map((keyword) => keyword.trim())
    .filter((keyword) => {
      const isNew = !known.has(keyword.toLowerCase())
      known.add(keyword.toLowerCase())
      return isNew && keyword
    })
}

/** Cyrillic in Windows-1251 is hardly ever valid UTF-8; guessing by letter counts fails on lists this short. */
export function decodeKeywordFile(bytes: ArrayBuffer) {
  try {
    return new TextDecoder('utf-8', { fatal: true }).decode(bytes)
  } catch {
    return new TextDecoder('windows-1251').decode(bytes)
  }
}

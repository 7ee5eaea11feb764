/** Editing "HH:MM" in place: digits are typed over or set to zero, and the text keeps its five characters. */

export interface TimeText {
  text: string
  caret: number
}

const slotAt = (caret: number) => (caret === 2 ? 3 : Math.min(caret, 4))
const withDigit = (text: string, slot: number, digit: string) => text.slice(0, slot) + digit + text.slice(slot + 1)
const largestDigit = (text: string, slot: number) => ({ 0: 2, 1: text[0] === '2' ? 3 : 9, 3: 5 })[slot] ?? 9

export function typeTime({ text, caret }: TimeText, typed: string): TimeText {
  for (const digit of typed) {
    if (!/\d/.test(digit)) break
    let slot = slotAt(caret)
    if (Number(digit) > largestDigit(text, slot)) {
      if (slot === 1) break
      text = withDigit(text, slot++, '0')
    }
    text = withDigit(text, slot, digit)
    if (Number(text[1]) > largestDigit(text, 1)) text = withDigit(text, 1, '3')
    if (slot === 4) return { text, caret: 5 }
    caret = slotAt(slot + 1)
  }
  return { text, caret }
}

export function eraseTime({ text, caret }: TimeText, isBackward: boolean): TimeText {
  if (isBackward ? caret === 0 : caret >= 5) return { text, caret }
  const before = caret === 3 ? 1 : Math.min(caret - 1, 4)
  const slot = isBackward ? before : slotAt(caret)
  return { text: withDigit(text, slot, '0'), caret: slot }
}

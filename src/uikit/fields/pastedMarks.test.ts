import { expect, test } from 'vitest'
import { dropPastedMarks, stopCorrections } from './pastedMarks'

dropPastedMarks()
stopCorrections()

test.each([
  ['a command', '<input autocapitalize="none">', 'php\u00A0~/a\u200B.php\uFEFF', 'php ~/a.php'],
  ['a field of an exact form', '<form autocapitalize="none"><input></form>', '\u202Ame@shop.ru\u202C', 'me@shop.ru'],
  ['a Persian domain', '<input autocapitalize="none">', 'می\u200Cخواهم.example', 'می\u200Cخواهم.example'],
  ['free text', '<textarea></textarea>', 'a\u00ADb\u200E', 'a\u00ADb\u200E'],
  ['a password', '<p data-verbatim><input autocapitalize="none"></p>', 'pass\u200Bword', 'pass\u200Bword'],
])('%s gets what it should', (_, markup, pasted, text) => {
  document.body.innerHTML = markup
  const field = document.querySelector<HTMLInputElement>('input, textarea')!
  field.value = pasted
  let heard = ''
  field.addEventListener('input', () => (heard = field.value))
  field.dispatchEvent(new Event('input', { bubbles: true }))
  expect(heard).toBe(text)
  field.focus()
  expect(field.getAttribute('autocorrect')).toBe(field.matches('textarea') ? null : 'off')
})

test('a word that is still being composed is left alone until it stands', () => {
  document.body.innerHTML = '<input autocapitalize="none">'
  const field = document.querySelector('input')!
  field.value = 'php\u00A0a'
  const heard: string[] = []
  field.addEventListener('input', () => heard.push(field.value))
  field.dispatchEvent(Object.assign(new Event('input', { bubbles: true }), { isComposing: true }))
  field.dispatchEvent(new Event('compositionend', { bubbles: true }))
  expect(heard).toEqual(['php\u00A0a', 'php a'])
})

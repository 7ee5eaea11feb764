/** The code editor's look; its colours are the variables of editorTheme.css, one set for each theme. */
import './editorTheme.css'
import { HighlightStyle, syntaxHighlighting } from '@codemirror/language'
import type { Extension } from '@codemirror/state'
import { EditorView } from '@codemirror/view'
import { tagColors } from './tagColors'

const editor = EditorView.theme({
  '&': {
    backgroundColor: 'var(--cm-background-color)',
    border: '1px solid var(--cm-border-color)',
    borderRadius: 'var(--cm-border-radius)',
    color: 'var(--cm-color)',
    flexGrow: 1,
    minHeight: 0,
  },
  '&.cm-focused': { outline: 'none', borderColor: 'var(--cm-cursor-color)' },
  '.cm-scroller': { overflow: 'auto', fontFamily: 'inherit', lineHeight: '20px' },
  '.cm-content': { caretColor: 'var(--cm-cursor-color)', padding: '8px 0' },
  '.cm-line': { padding: '0 var(--cm-end-padding, 12px) 0 12px' },
  '.cm-cursor, .cm-dropCursor': { borderLeftColor: 'var(--cm-cursor-color)' },
  '&.cm-focused > .cm-scroller > .cm-selectionLayer .cm-selectionBackground, .cm-selectionBackground, .cm-content ::selection':
    { backgroundColor: 'var(--cm-selection-color)' },
  '.cm-panels': { backgroundColor: 'var(--cm-panels-background-color)', color: 'var(--cm-panels-color)' },
  '.cm-panels.cm-panels-top': { borderBottom: '1px solid var(--cm-panels-border-color)' },
  '.cm-panels.cm-panels-bottom': { borderTop: '1px solid var(--cm-panels-border-color)' },
  '.cm-activeLine': { backgroundColor: 'var(--cm-active-line-color)' },
  '.cm-activeLineGutter': { backgroundColor: 'var(--cm-active-line-gutter-color)' },
  '.cm-specialChar': { color: 'var(--cm-special-char-color)' },
  '.cm-gutters': { backgroundColor: 'transparent', border: 'none', color: 'inherit' },
})

/** Goes into the extensions of every code editor. */
export const editorThemeExtension: Extension = [editor, syntaxHighlighting(HighlightStyle.define(tagColors))]

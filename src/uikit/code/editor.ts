/** CodeMirror behind `CodeBox`, which loads this file when it is first shown. */
import { defaultKeymap, history, historyKeymap } from '@codemirror/commands'
import { Compartment, EditorState } from '@codemirror/state'
import { EditorView, keymap, lineNumbers } from '@codemirror/view'
import { editorThemeExtension } from './editorTheme'
import { loadLanguage, type CodeLanguage } from './languages'

interface EditorOptions {
  label: string
  readonly: boolean
  numbered: boolean
}

export function createEditor(parent: HTMLElement, onChange: (text: string) => void) {
  const view = new EditorView({ parent })
  const options = new Compartment()
  const colours = new Compartment()
  let wantedLanguage: CodeLanguage | undefined
  let shown: string | undefined

  const reportChanges = EditorView.updateListener.of(({ docChanged, state }) => {
    if (docChanged) onChange((shown = state.doc.toString()))
  })

  return {
    /** Another text starts afresh: undoing must not bring back the file before it. */
    setText(text: string) {
      if (text === shown) return
      shown = text
      const extensions = [
        editorThemeExtension,
        EditorView.lineWrapping,
        history(),
        keymap.of([...defaultKeymap, ...historyKeymap]), // without Tab, which leads on to the next field
        reportChanges,
        options.of(options.get(view.state) ?? []),
        colours.of(colours.get(view.state) ?? []),
      ]
      view.setState(EditorState.create({ doc: text, extensions }))
    },
    setOptions({ label, readonly, numbered }: EditorOptions) {
      const effects = options.reconfigure([
        EditorState.readOnly.of(readonly),
        EditorView.editable.of(!readonly),
        EditorView.contentAttributes.of({ 'aria-label': label, tabindex: '0' }),
        numbered ? lineNumbers() : [],
      ])
      view.dispatch({ effects })
    },
    async setLanguage(name?: CodeLanguage) {
      wantedLanguage = name
      const language = await loadLanguage(name)
      if (wantedLanguage === name) view.dispatch({ effects: colours.reconfigure(language ?? []) })
    },
    destroy: () => view.destroy(),
  }
}

export type Editor = ReturnType<typeof createEditor>

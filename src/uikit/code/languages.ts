import { StreamLanguage, type Language, type StreamParser } from '@codemirror/language'

const mode = (parser: StreamParser<unknown>) => StreamLanguage.define(parser)

/** Each language is a file of its own, fetched when a text in it is first shown. */
export const LANGUAGE_MODE_LOADERS = {
  csharp: async () => mode((await import('@codemirror/legacy-modes/mode/clike')).csharp),
  css: async () => mode((await import('@codemirror/legacy-modes/mode/css')).css),
  django: async () => mode((await import('@codemirror/legacy-modes/mode/jinja2')).jinja2),
  dockerfile: async () => mode((await import('@codemirror/legacy-modes/mode/dockerfile')).dockerFile),
  go: async () => mode((await import('@codemirror/legacy-modes/mode/go')).go),
  htmlmixed: async () => (await import('@codemirror/lang-html')).htmlLanguage,
  ini: async () => mode((await import('@codemirror/legacy-modes/mode/properties')).properties),
  java: async () => mode((await import('@codemirror/legacy-modes/mode/clike')).java),
  javascript: async () => mode((await import('@codemirror/legacy-modes/mode/javascript')).javascript),
  nginx: async () => mode((await import('@codemirror/legacy-modes/mode/nginx')).nginx),
  perl: async () => mode((await import('@codemirror/legacy-modes/mode/perl')).perl),
  // Plain: a sample need not begin with "<?php".
  php: async () => (await import('@codemirror/lang-php')).php({ plain: true }).language,
  powershell: async () => mode((await import('@codemirror/legacy-modes/mode/powershell')).powerShell),
  python: async () => mode((await import('@codemirror/legacy-modes/mode/python')).python),
  ruby: async () => mode((await import('@codemirror/legacy-modes/mode/ruby')).ruby),
  sass: async () => mode((await import('@codemirror/legacy-modes/mode/sass')).sass),
  shell: async () => mode((await import('@codemirror/legacy-modes/mode/shell')).shell),
  sql: async () => mode((await import('@codemirror/legacy-modes/mode/sql')).standardSQL),
  xml: async () => mode((await import('@codemirror/legacy-modes/mode/xml')).xml),
} satisfies Record<string, () => Promise<Language>>

export type CodeLanguage = keyof typeof LANGUAGE_MODE_LOADERS

/** Nothing for a language that is unknown or fails to load: its text can be read without colours. */
export async function loadLanguage(name = ''): Promise<Language | undefined> {
  if (!Object.hasOwn(LANGUAGE_MODE_LOADERS, name)) return undefined
  return LANGUAGE_MODE_LOADERS[name as CodeLanguage]().catch(() => undefined)
}

import './editorTheme.css'
import { tags } from '@lezer/highlight'

const colored = {
  atom: tags.atom,
  bool: tags.bool,
  'class-name': tags.className,
  comment: tags.comment,
  'content-separator': tags.contentSeparator,
  'definition-property-name': tags.definition(tags.propertyName),
  'definition-variable-name': tags.definition(tags.variableName),
  deleted: tags.deleted,
  escape: tags.escape,
  inserted: tags.inserted,
  invalid: tags.invalid,
  keyword: tags.keyword,
  'label-name': tags.labelName,
  literal: tags.literal,
  'local-variable-name': tags.local(tags.variableName),
  'macro-name': tags.macroName,
  meta: tags.meta,
  name: tags.name,
  namespace: tags.namespace,
  number: tags.number,
  regexp: tags.regexp,
  'special-string': tags.special(tags.string),
  'special-variable-name': tags.special(tags.variableName),
  string: tags.string,
  'type-name': tags.typeName,
  url: tags.url,
}

export const tagColors = Object.entries(colored).map(([name, tag]) => ({ tag, color: `var(--cm-tag-${name}-color)` }))

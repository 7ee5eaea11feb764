// Fails where a Russian text has no English. Looked for: in the en.json files of the text's own folder and of the folders
// above it, then in those of the lower floors. A text that only Russian pages show ends its line with `// ru only`.
//
// The English is British. One word for one thing: email, turn on, restart, invoice, bucket; a domain is linked, a drive attached.
// Buttons and titles go without articles, failures begin with "Could not". Copy a Russian text, never retype it: some mix both
// alphabets ("CMC", "ТОТР").
import { readdirSync, readFileSync } from 'node:fs'
import { basename, dirname, join } from 'node:path'
import { parse as parseSfc } from 'vue/compiler-sfc'
import ts from 'typescript'

const cyrillic = /[а-яё]/i
/** As their texts load: the kit's come with those of the signed-in shell. */
const floors = ['src/core', 'src/uikit', 'src/session', 'src/kit', 'src/shell']

const files = readdirSync('src', { recursive: true, withFileTypes: true })
  .filter((entry) => entry.isFile())
  .map((entry) => join(entry.parentPath, entry.name).replaceAll('\\', '/'))

const english = new Map(
  files
    .filter((file) => basename(file) === 'en.json')
    .map((file) => [dirname(file), JSON.parse(readFileSync(file, 'utf8'))]),
)
const floorTexts = floors.map((floor) =>
  Object.assign(
    {},
    ...[...english].filter(([folder]) => `${folder}/`.startsWith(`${floor}/`)).map(([, texts]) => texts),
  ),
)

function isTranslated(text, file) {
  for (let folder = dirname(file); folder.startsWith('src'); folder = dirname(folder)) {
    if (Object.hasOwn(english.get(folder) ?? {}, text)) return true
    // A section with texts of its own doesn't load those of the section around it.
    if (english.has(folder) && files.includes(`${folder}/section.ts`)) break
  }
  const own = floors.findIndex((floor) => file.startsWith(`${floor}/`))
  return floorTexts.slice(0, own < 0 ? floors.length : own + 1).some((texts) => Object.hasOwn(texts, text))
}

const missing = []
function report(file, line, text, why) {
  missing.push(`${file}:${line}  ${why}  ${JSON.stringify(text)}`)
}

/** Every string literal with Cyrillic letters in a piece of script. */
function checkScript(code, file, firstLine = 1, wrapped = false) {
  const tree = ts.createSourceFile(file, code, ts.ScriptTarget.Latest, true, ts.ScriptKind.TS)
  const lines = code.split('\n')
  const visit = (node) => {
    const literal = ts.isStringLiteral(node) || ts.isNoSubstitutionTemplateLiteral(node)
    if (literal || ts.isTemplateExpression(node)) {
      const line = tree.getLineAndCharacterOfPosition(node.getStart()).line
      const marked =
        !wrapped && /\/\/ ru only/.test(lines[tree.getLineAndCharacterOfPosition(node.getEnd()).line] ?? '')
      if (literal && cyrillic.test(node.text) && !marked && !isTranslated(node.text, file))
        report(file, firstLine + line, node.text, 'no English:')
      if (!literal) {
        const pieces = [node.head, ...node.templateSpans.map((span) => span.literal)]
          .map((piece) => piece.text)
          .join('{}')
        if (cyrillic.test(pieces) && !marked)
          report(file, firstLine + line, pieces, 'put the values into placeholders:')
      }
    }
    ts.forEachChild(node, visit)
  }
  visit(tree)
}

function checkTemplate(node, file) {
  const line = node.loc?.start.line
  if (node.type === 2 && cyrillic.test(node.content))
    report(file, line, node.content.trim(), 'bare text in the template:')
  if (node.type === 5) checkScript(`(${node.content.loc.source})`, file, line, true)
  for (const prop of node.props ?? []) {
    if (prop.type === 6 && cyrillic.test(prop.value?.content ?? '')) {
      // <i18n-t keypath="…"> names its text as a plain attribute.
      if (prop.name !== 'keypath') report(file, prop.loc.start.line, prop.value.content, 'bare text in an attribute:')
      else if (!isTranslated(prop.value.content, file))
        report(file, prop.loc.start.line, prop.value.content, 'no English:')
    }
    if (prop.type === 7 && prop.exp && cyrillic.test(prop.exp.loc.source))
      checkScript(`(${prop.exp.loc.source})`, file, prop.loc.start.line, true)
  }
  for (const child of node.children ?? []) checkTemplate(child, file)
}

// All files make one dictionary while the panel runs: two wordings would show as whichever has loaded last.
const wordings = new Map()
for (const [folder, texts] of english)
  for (const [text, wording] of Object.entries(texts)) {
    const other = wordings.get(text)
    if (other && other.wording !== wording)
      report(`${folder}/en.json`, 1, text, `other English than in ${other.folder}:`)
    wordings.set(text, { folder, wording })
  }

for (const file of files) {
  if (/\.(test|d)\.ts$/.test(file)) continue
  if (file.endsWith('.ts')) checkScript(readFileSync(file, 'utf8'), file)
  if (file.endsWith('.vue')) {
    const { descriptor } = parseSfc(readFileSync(file, 'utf8'), { filename: file })
    for (const script of [descriptor.script, descriptor.scriptSetup])
      if (script) checkScript(script.content, file, script.loc.start.line)
    if (descriptor.template?.ast) checkTemplate(descriptor.template.ast, file)
  }
}

if (missing.length) {
  console.error(`${missing.join('\n')}\n\n${missing.length} texts without their one English`)
  process.exit(1)
}
console.log(`texts: all have their English`)

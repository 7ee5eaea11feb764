// Lint rules: imports point down the house, never up, and a section is entered through its door only.
import { existsSync, readdirSync } from 'node:fs'
import { basename, dirname, join, posix, relative, resolve } from 'node:path'

const source = resolve(import.meta.dirname, '../src')
const floors = ['service-definitions', 'core', 'uikit', 'kit', 'session', 'shell']

/** Only these may import any part of the own kit: the pages made of it, and the layout that installs it. Others take its door. */
const kitPages = ['partner/', 'hosting/info/', 'dev/', 'shell/layouts/']

/** Folders with a `section.ts` or a door, the deepest first: `billing/services` before `billing`. */
function findSections(folder = '') {
  const isSection = folder && ['section.ts', 'index.ts'].some((file) => existsSync(join(source, folder, file)))
  const found = isSection ? [folder] : []
  for (const entry of readdirSync(join(source, folder), { withFileTypes: true }))
    if (entry.isDirectory()) found.unshift(...findSections(posix.join(folder, entry.name)))
  return found.sort((a, b) => b.length - a.length)
}
const sections = findSections()

/** Where a file lives: the number of its floor and, on the top floor, its section. */
function placeOf(file) {
  const floor = floors.findIndex((name) => file === name || file.startsWith(`${name}/`))
  if (floor >= 0) return { floor }
  const section = sections.find((name) => `${file}/`.startsWith(`${name}/`))
  if (!section && !file.includes('/')) return undefined // src/main.ts and src/config.ts
  return { floor: floors.length, section: section ?? dirname(file) }
}

const imports = {
  meta: { type: 'problem', schema: [] },
  create(context) {
    const own = relative(source, context.filename).replaceAll('\\', '/')
    const from = own.startsWith('..') ? undefined : placeOf(own)
    function check(node, target) {
      if (!from || typeof target !== 'string') return
      if (!target.startsWith('.') && !target.startsWith('@/')) return
      const file = target.startsWith('@/')
        ? target.slice(2)
        : relative(source, resolve(dirname(context.filename), target)).replaceAll('\\', '/')
      if (file.startsWith('..')) return // pictures and other files beside the source
      const to = placeOf(file)
      if (!to) {
        if (!/^config(\.ts)?$/.test(file)) context.report({ node, message: `${target} belongs to the start-up alone` })
        return
      }
      if (to.floor > from.floor)
        context.report({ node, message: `${target} is on a higher floor; let it be handed down at start-up` })
      else if (file.startsWith('kit/') && !own.startsWith('kit/') && !kitPages.some((page) => own.startsWith(page)))
        context.report({ node, message: 'Widgets come from the widget set; of the own kit take what @/kit offers' })
      else if (to.section && to.section !== from.section && file.replace(/\/index(\.ts)?$/, '') !== to.section)
        context.report({ node, message: `Enter "${to.section}" through its door, @/${to.section}` })
    }
    return {
      ImportDeclaration: (node) => check(node, node.source.value),
      ExportNamedDeclaration: (node) => node.source && check(node, node.source.value),
      ExportAllDeclaration: (node) => check(node, node.source.value),
      ImportExpression: (node) => check(node, node.source.value),
    }
  },
}

/** Keeps the first signed-in page as light with thirty sections as with three. */
const weight = {
  meta: { type: 'problem', schema: [] },
  create: (context) => ({
    ImportDeclaration(node) {
      const target = node.source.value
      if (node.importKind === 'type' || !/^(\.|@\/)/.test(target)) return
      if (!node.specifiers.length && !target.endsWith('.css') && !context.filename.endsWith('.test.ts'))
        context.report({
          node,
          message: 'The build drops a module of which nothing is used: export a function and call it',
        })
      const isHeavy = /\.vue$|^\..*Store$/.test(target) || sections.includes(target.slice('@/'.length))
      if (isHeavy && basename(context.filename) === 'section.ts')
        context.report({ node, message: `Every signed-in page loads every section.ts: import ${target} lazily` })
    },
  }),
}

export default { rules: { imports, weight } }

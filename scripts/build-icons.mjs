// Writes one SVG file for each row of assets/icons/icons.tsv (icon name, collection:icon, optional colour) into public/icons
// and adds the panel's own drawings, which lie beside that list.
import { copyFileSync, existsSync, mkdirSync, readdirSync, readFileSync, statSync, writeFileSync } from 'node:fs'
import * as mdi from '@mdi/js'

const folder = 'assets/icons'
const list = `${folder}/icons.tsv`
const target = 'public/icons'
const marker = `${target}/.built`
const script = 'scripts/build-icons.mjs'
const builtAt = existsSync(marker) ? statSync(marker).mtimeMs : 0
const files = readdirSync(folder)
const changedAt = [script, folder, ...files.map((file) => `${folder}/${file}`)].map((file) => statSync(file).mtimeMs)
if (builtAt > Math.max(...changedAt)) process.exit()

const colours = { grey: '#a1a1aa', blue: '#0e7ce9' }
const collection = (name) => JSON.parse(readFileSync(`node_modules/@iconify-json/${name}/icons.json`, 'utf8'))
const collections = { fluent: collection('fluent'), 'simple-icons': collection('simple-icons') }

function drawing(source) {
  const [set, name] = source.split(':')
  if (set === 'mdi') {
    const path = mdi[`mdi-${name}`.replace(/-(\w)/g, (_, letter) => letter.toUpperCase())]
    if (!path) throw new Error(`There is no picture ${source}`)
    return { body: `<path d="${path}"/>`, width: 24, height: 24 }
  }
  const { icons, aliases, width = 16, height = 16 } = collections[set]
  const icon = icons[name] ?? icons[aliases?.[name]?.parent]
  if (!icon) throw new Error(`There is no picture ${source}`)
  return { width, height, ...icon }
}

mkdirSync(target, { recursive: true })
for (const row of readFileSync(list, 'utf8').trim().split('\n')) {
  const [name, source, colour] = row.split('\t')
  const { body, width, height } = drawing(source)
  // The fill stands on the <svg> alone, so that a style can change it.
  const paths = body.replaceAll(' fill="currentColor"', '')
  const fill = colours[colour] ?? 'currentColor'
  writeFileSync(
    `${target}/${name}.svg`,
    `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 ${width} ${height}" width="${width}" height="${height}" fill="${fill}">${paths}</svg>\n`,
  )
}
for (const file of files) if (file.endsWith('.svg')) copyFileSync(`${folder}/${file}`, `${target}/${file}`)
writeFileSync(marker, '')

// Git's way to merge an en.json: text by text. Line by line, any two branches that add a text would conflict.
import { spawnSync } from 'node:child_process'
import { readFileSync, writeFileSync } from 'node:fs'

const [baseFile, ourFile, theirFile] = process.argv.slice(2)
const read = (file) => JSON.parse(readFileSync(file, 'utf8') || '{}')

function merge(base, ours, theirs) {
  const merged = { ...ours }
  for (const text of Object.keys({ ...base, ...theirs })) {
    if (theirs[text] === base[text] || theirs[text] === ours[text]) continue
    if (ours[text] !== base[text]) throw new Error(`Two wordings for "${text}"`)
    merged[text] = theirs[text] // a removed one is undefined, and is not written
  }
  return merged
}

try {
  writeFileSync(ourFile, `${JSON.stringify(merge(read(baseFile), read(ourFile), read(theirFile)), null, 2)}\n`)
} catch (error) {
  console.error(error.message)
  spawnSync('git', ['merge-file', ourFile, baseFile, theirFile]) // leaves the usual marks
  process.exit(1)
}

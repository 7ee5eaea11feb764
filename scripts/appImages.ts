/** Draws the panel's logo in every size that browsers and phones ask for: into public/app and public/favicon.ico. */
import { existsSync, mkdirSync, statSync, writeFileSync } from 'node:fs'
import { crc32, deflateSync } from 'node:zlib'

type Colour = [red: number, green: number, blue: number]
const blue: Colour = [14, 124, 233]
const white: Colour = [255, 255, 255]
export const backgrounds: Record<'light' | 'dark', Colour> = { light: [241, 241, 244], dark: [63, 63, 70] }

export const touchIcons = [57, 72, 76, 114, 120, 144, 152, 195]
/** Width, height and pixel ratio of the phones and tablets that show a picture of their own while the panel starts. */
export const screens: [width: number, height: number, ratio: number][] = [
  [320, 568, 2],
  [375, 667, 2],
  [414, 736, 3],
  [375, 812, 3],
  [414, 896, 2],
  [414, 896, 3],
  [390, 844, 3],
  [393, 852, 3],
  [402, 874, 3],
  [420, 912, 3],
  [428, 926, 3],
  [430, 932, 3],
  [440, 956, 3],
  [744, 1133, 2],
  [768, 1024, 2],
  [810, 1080, 2],
  [820, 1180, 2],
  [834, 1112, 2],
  [834, 1194, 2],
  [834, 1210, 2],
  [1024, 1366, 2],
  [1032, 1376, 2],
]

// The drawing stands on a field of 24 by 24: a disc of radius 10, and the letter in it.
const letter = [9, 7, 9, 9, 13, 9, 9, 15, 9, 17, 15, 17, 15, 15, 11, 15, 15, 9, 15, 7]
function isLetter(x: number, y: number) {
  let inside = false
  for (let i = 0, j = letter.length - 2; i < letter.length; j = i, i += 2) {
    const [xi, yi, xj, yj] = [letter[i]!, letter[i + 1]!, letter[j]!, letter[j + 1]!]
    if (yi > y !== yj > y && x < ((xj - xi) * (y - yi)) / (yj - yi) + xi) inside = !inside
  }
  return inside
}
const isDisc = (x: number, y: number) => (x - 12) ** 2 + (y - 12) ** 2 <= 100

/** Colour numbers: 0 to 16 lead from the background to blue, 16 to 32 from blue to white. */
const drawn = new Map<string, Buffer>()
function drawLogo(size: number, isFilled: boolean) {
  const key = `${size}${isFilled}`
  const known = drawn.get(key)
  if (known) return known
  const points = Buffer.alloc(size * size)
  const step = 24 / size
  for (let at = 0; at < points.length; at++)
    for (let part = 0; part < 16; part++) {
      const x = ((at % size) + ((part % 4) + 0.5) / 4) * step
      const y = (Math.floor(at / size) + (Math.floor(part / 4) + 0.5) / 4) * step
      if (isFilled || isDisc(x, y)) points[at]! += isLetter(x, y) ? 2 : 1
    }
  drawn.set(key, points)
  return points
}

function chunk(type: string, data: Buffer) {
  const body = Buffer.concat([Buffer.from(type), data])
  const frame = Buffer.alloc(8)
  frame.writeUInt32BE(data.length)
  frame.writeUInt32BE(crc32(body), 4)
  return Buffer.concat([frame.subarray(0, 4), body, frame.subarray(4)])
}

const blend = (from: Colour, to: Colour, share: number) =>
  from.map((value, i) => Math.round(value + (to[i]! - value) * share))

/** `background`: absent for a transparent one. */
function png(width: number, height: number, logoSize: number, background?: Colour, isFilled = false) {
  const logo = drawLogo(logoSize, isFilled)
  const rows = Buffer.alloc((width + 1) * height) // each row begins with its filter, 0
  const left = (width - logoSize) >> 1
  const top = (height - logoSize) >> 1
  for (let y = 0; y < logoSize; y++)
    logo.copy(rows, (top + y) * (width + 1) + 1 + left, y * logoSize, (y + 1) * logoSize)
  const palette = Array.from({ length: 33 }, (_, i) =>
    i <= 16 ? blend(background ?? blue, blue, i / 16) : blend(blue, white, (i - 16) / 16),
  )
  const header = Buffer.alloc(13)
  header.writeUInt32BE(width)
  header.writeUInt32BE(height, 4)
  header.set([8, 3], 8)
  return Buffer.concat([
    Buffer.from([0x89, 0x50, 0x4e, 0x47, 13, 10, 26, 10]),
    chunk('IHDR', header),
    chunk('PLTE', Buffer.from(palette.flat())),
    ...(background ? [] : [chunk('tRNS', Buffer.from(Array.from({ length: 16 }, (_, i) => i * 16)))]),
    chunk('IDAT', deflateSync(rows)),
    chunk('IEND', Buffer.alloc(0)),
  ])
}

function ico(sizes: number[]) {
  const pictures = sizes.map((size) => png(size, size, size))
  const directory = Buffer.alloc(6 + 16 * sizes.length)
  directory.writeUInt16LE(1, 2)
  directory.writeUInt16LE(sizes.length, 4)
  let offset = directory.length
  pictures.forEach((picture, i) => {
    const at = 6 + 16 * i
    directory.set([sizes[i]!, sizes[i]!, 0, 0, 1, 0, 32, 0], at)
    directory.writeUInt32LE(picture.length, at + 8)
    directory.writeUInt32LE(offset, at + 12)
    offset += picture.length
  })
  return Buffer.concat([directory, ...pictures])
}

const target = 'public/app'
const marker = `${target}/.built`
export function buildAppImages() {
  if (existsSync(marker) && statSync(marker).mtimeMs > statSync('scripts/appImages.ts').mtimeMs) return
  mkdirSync(target, { recursive: true })
  const write = (name: string, picture: Buffer) => writeFileSync(`${target}/${name}.png`, picture)

  writeFileSync('public/favicon.ico', ico([16, 32]))
  for (const size of [16, 32]) write(`favicon-${size}`, png(size, size, size))
  // Phones round the corners themselves, so these are blue to the edge.
  for (const size of [...touchIcons, 180, 192, 512]) write(`icon-${size}`, png(size, size, size, blue, true))
  for (const [width, height, ratio] of screens)
    for (const [name, background] of Object.entries(backgrounds))
      for (const isUpright of [true, false]) {
        const across = (isUpright ? width : height) * ratio
        const down = (isUpright ? height : width) * ratio
        write(`start-${across}x${down}-${name}`, png(across, down, 96 * ratio, background))
      }
  writeFileSync(marker, '')
}

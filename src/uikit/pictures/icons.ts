import { settings } from '@/config'

const loaded = new Map<string, string>()
const loading = new Map<string, Promise<string>>()

async function fetchIcon(name: string) {
  const response = await fetch(`${settings.APP_CLIENT_ICONS_BASE_URL}/${encodeURIComponent(name)}.svg`)
  if (!response.ok) throw new Error(`Icon ${name}: ${response.status}`)
  return response.text()
}

/** Icons that come with the panel's script, by name. Not used where a provider has an icon host, whose drawings may differ. */
export function keepIcons(texts: Record<string, string>) {
  if (settings.APP_CLIENT_ICONS_BASE_URL === '/icons') for (const name in texts) loaded.set(name, texts[name]!)
}

/** The picture's text, loaded once for the whole page; empty when it cannot be had, and the next icon tries again. */
export async function loadIcon(name: string) {
  const known = loaded.get(name)
  if (known !== undefined) return known
  let request = loading.get(name)
  if (!request) {
    request = fetchIcon(name)
      .then(
        (text) => (loaded.set(name, text), text),
        () => '',
      )
      .finally(() => loading.delete(name))
    loading.set(name, request)
  }
  return request
}

interface Looks {
  width?: string | number
  height?: string | number
  fill?: string
}

const drawn = new Map<string, DocumentFragment>()

/** A copy of a loaded picture. It is read once: a list shows the same few pictures hundreds of times. */
export function drawIcon(name: string, looks: Looks): Node | undefined {
  const svg = loaded.get(name)
  if (!svg) return undefined
  const key = [name, looks.width, looks.height, looks.fill].join()
  let picture = drawn.get(key)
  if (!picture) {
    const template = document.createElement('template')
    // The pictures come from the panel's own icon host, so they may go in as markup.
    template.innerHTML = adaptIcon(svg, looks)
    drawn.set(key, (picture = template.content))
  }
  return picture.cloneNode(true)
}

/** Gives the picture the wanted size and colour; what is not given keeps the picture's own. */
function adaptIcon(svg: string, wanted: Looks): string {
  if (!svg.startsWith('<svg')) {
    console.warn('Invalid SVG content:', svg)
    return ''
  }
  return svg.replace(/^<svg[^>]*>/, (tag) => {
    let rest = tag.slice(0, -1)
    const attributes = (['width', 'height', 'fill'] as const).flatMap((name) => {
      const pattern = new RegExp(`\\s${name}="([^"]*)"`)
      const value = wanted[name] ?? pattern.exec(rest)?.[1]
      rest = rest.replace(pattern, '')
      return value ? [`${name}="${String(value).replaceAll('"', '&quot;')}"`] : []
    })
    return [rest, ...attributes, 'class="zorun-icon__content"'].join(' ') + '>'
  })
}

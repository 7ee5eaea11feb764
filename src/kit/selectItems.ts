import type { Ref } from 'vue'

export interface SelectItem {
  title: string
  value: unknown
  disabled: boolean
  /** The item as the caller gave it. */
  raw: unknown
}

/** Letters typed on a closed select choose the first item that begins with them; a second's pause begins anew. */
export function useTypeahead(items: Readonly<Ref<readonly SelectItem[]>>, choose: (value: unknown) => void) {
  let typed = ''
  let last = 0
  return (event: KeyboardEvent) => {
    if ([...event.key].length !== 1 || event.ctrlKey || event.metaKey || event.altKey) return
    if (event.timeStamp - last > 1000) typed = ''
    if (event.key === ' ' && !typed) return // opens the list
    last = event.timeStamp
    typed += event.key.toLowerCase()
    event.preventDefault()
    const found = items.value.find((item) => !item.disabled && item.title.toLowerCase().startsWith(typed))
    if (found) choose(found.value)
  }
}

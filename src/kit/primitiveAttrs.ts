import { camelize, capitalize, computed, useAttrs, type Component } from 'vue'

/** The kit sets these itself. */
const own = new Set(
  'as asChild modelValue defaultValue open defaultOpen id name required autocomplete dir disabled value type placeholder'.split(
    ' ',
  ),
)
const known = new WeakMap<object, Set<string>>()

const namesIn = (declared: unknown): string[] =>
  Array.isArray(declared) ? (declared as string[]) : Object.keys((declared as object | undefined) ?? {})

/** The attributes that a headless primitive understands: its props and the listeners of its events. */
export function primitiveAttrNames(component: Component) {
  let names = known.get(component)
  if (!names) {
    const { props, emits } = component as { props?: unknown; emits?: unknown }
    names = new Set([
      ...namesIn(props).filter((name) => !own.has(name)),
      ...namesIn(emits)
        .filter((name) => !name.startsWith('update:'))
        .map((name) => `on${capitalize(camelize(name))}`),
    ])
    known.set(component, names)
  }
  return names
}

/** Hands a component's attributes to the first primitive that understands them; the others remain. */
export function splitPrimitiveAttrs<Slot extends string>(primitives: Record<Slot, Component>) {
  const attrs = useAttrs()
  return computed(() => {
    const slots = Object.keys(primitives) as Slot[]
    const ownerOf = (name: string) =>
      slots.find((slot) => primitiveAttrNames(primitives[slot]).has(camelize(name))) ?? 'remainder'
    const split: Record<string, Record<string, unknown>> = { remainder: {} }
    for (const slot of slots) split[slot] = {}
    for (const [name, value] of Object.entries(attrs)) {
      const owner = ownerOf(name)
      split[owner]![owner === 'remainder' ? name : camelize(name)] = value
    }
    return split as Record<Slot | 'remainder', Record<string, unknown>>
  })
}

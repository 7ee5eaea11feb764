import { animations, tearDown, type ParentConfig } from '@formkit/drag-and-drop'
import { dragAndDrop } from '@formkit/drag-and-drop/vue'
import { computed, customRef, ref, shallowRef, toValue, watch, type MaybeRefOrGetter } from 'vue'

interface Options<Item> extends Partial<ParentConfig<string>> {
  getKey?: (item: Item) => string
  /** Where items go that are new in the source. */
  mergeStrategy?: 'append' | 'prepend'
}

/**
 * A list that the customer orders by dragging its rows' grips. Bind `container` to the element whose children are the
 * rows, and draw `items`. The order on screen is the customer's: a change of the source only adds and takes away.
 */
export function useSortableList<Item extends { id: string }>(
  source: MaybeRefOrGetter<readonly Item[]>,
  onDrop: (item: Item, above?: Item, below?: Item) => void,
  {
    getKey = (item) => item.id,
    mergeStrategy = 'append',
    dropZoneClass = 'saturate-0 opacity-20',
    ...config
  }: Options<Item> = {},
) {
  const container = shallowRef<HTMLElement>()
  const byKey = computed(() => new Map(toValue(source).map((item) => [getKey(item), item])))
  // Only keys are dragged: a record may be replaced by a newer one while it is in the air.
  const order = ref([...byKey.value.keys()])
  const items = computed(() => order.value.flatMap((key) => byKey.value.get(key) ?? []))

  watch(byKey, (present) => {
    const kept = order.value.filter((key) => present.has(key))
    const added = [...present.keys()].filter((key) => !order.value.includes(key))
    order.value = mergeStrategy === 'append' ? [...kept, ...added] : [...added, ...kept]
  })

  function report(key: string) {
    const position = items.value.findIndex((item) => getKey(item) === key)
    if (position >= 0) onDrop(items.value[position], items.value[position - 1], items.value[position + 1])
  }

  /** The library tells of one drag's end more than once, and also when nothing has moved. */
  let hasMoved = false
  watch(
    container,
    (parent, _, onCleanup) => {
      if (!parent) return
      dragAndDrop<string>({
        parent,
        // Of a list that is still being built, those whose rows stand there: the library counts both.
        values: customRef(() => ({
          get: () => order.value.slice(0, parent.children.length),
          set: (keys) => (order.value = [...keys, ...order.value.slice(keys.length)]),
        })),
        dragHandle: '.grip-element',
        dropZoneClass,
        synthDropZoneClass: dropZoneClass,
        plugins: matchMedia('(prefers-reduced-motion: reduce)').matches ? [] : [animations()],
        // The library calls a drag off when the focus moves inside a row, as it does to a grip that is pressed.
        handleNodeFocus: () => {},
        handleNodeBlur: () => {},
        ...config,
        onSort: () => void (hasMoved = true),
        onDragend({ draggedNode }) {
          if (hasMoved) report(draggedNode.data.value as string)
          hasMoved = false
        },
      })
      onCleanup(() => tearDown(parent))
    },
    { flush: 'post' },
  )

  /** A drop one place up or down, for the keyboard. */
  function moveBy(item: Item, step: -1 | 1) {
    const key = getKey(item)
    const position = order.value.indexOf(key) + step
    if (position < 0 || position >= order.value.length) return
    const others = order.value.filter((other) => other !== key)
    order.value = [...others.slice(0, position), key, ...others.slice(position)]
    report(key)
  }

  /** Back to the order of the source. */
  const resetOrder = () => void (order.value = [...byKey.value.keys()])

  return { container, items, moveBy, resetOrder }
}

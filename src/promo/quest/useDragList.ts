import { animations, tearDown, type ParentConfig } from '@formkit/drag-and-drop'
import { dragAndDrop } from '@formkit/drag-and-drop/vue'
import { watch, type Ref } from 'vue'
import type { Ny2027ComponentKind } from './components'

export const catalogueListName = 'ny2027-catalog'

/** Catalogue and project: components go from the one to the other, and neither is reordered. */
export function useDragList(
  list: Readonly<Ref<HTMLElement | null>>,
  values: Ref<Ny2027ComponentKind[]>,
  config: Partial<ParentConfig<Ny2027ComponentKind>>,
) {
  watch(
    list,
    (parent, _, onCleanup) => {
      if (!parent) return
      const plugins = matchMedia('(prefers-reduced-motion: reduce)').matches ? [] : [animations()]
      // The library would call a drag off when the pressed entry takes the focus.
      const focusHandlers = { handleNodeFocus: () => {}, handleNodeBlur: () => {} }
      dragAndDrop({ parent, values, group: 'ny2027-components', sortable: false, plugins, ...focusHandlers, ...config })
      onCleanup(() => tearDown(parent))
    },
    { flush: 'post' },
  )
}

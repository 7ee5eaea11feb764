import { cloneVNode, defineComponent, Fragment, shallowRef, type VNode } from 'vue'
import { takeTurn } from './turns'

/**
 * Builds what it holds from top to bottom, each child in its turn: a phone needs half a second for a long form or list, and
 * would hear no tap meanwhile.
 *
 *     <InPieces><RegionChoice /><ImageChoice /><CloudServerCard v-for="…" /></InPieces>
 *
 * Whoever looks for an element that another component shows awaits `allBuilt` first. The button that sends a form comes last,
 * and nothing else sends it.
 */
export default defineComponent({
  name: 'InPieces',
  setup(_, { slots }: { slots: { default?(): VNode[] } }) {
    const piecesOf = createPiecesOf()
    const due = shallowRef(1)
    let shown: VNode[] = []
    let isWaiting = false
    function grow() {
      isWaiting = false
      due.value = Math.max(due.value, shown.length) + 1
    }
    return () => {
      const pieces = piecesOf(slots.default?.() ?? [])
      // A piece that is built stays, with all that is typed in it, also when others come in above it or go.
      const old = [...shown]
      let standing = 0
      pieces.forEach(({ type, key }, index) => {
        const place = old.findIndex((piece) => piece.type === type && piece.key === key)
        if (place < 0) return
        old.splice(place, 1)
        standing = index + 1
      })
      shown = pieces.slice(0, Math.max(due.value, standing, shown.length))
      if (shown.length < pieces.length && !isWaiting) {
        isWaiting = true
        takeTurn(grow)
      }
      return shown
    }
  },
})

/**
 * A key counts within its own list or branch: two lists of one page may hold the same id, and each row stays one row. A symbol
 * has no text by which to tell it from others.
 */
function createPiecesOf() {
  const symbols = new Map<symbol, number>()
  function textOf(key: PropertyKey) {
    if (typeof key !== 'symbol') return String(key)
    if (!symbols.has(key)) symbols.set(key, symbols.size)
    return `symbol ${symbols.get(key)}`
  }
  const piecesOf = (nodes: VNode[], path = ''): VNode[] =>
    nodes.flatMap((node, index) => {
      const key = `${path}/${node.key == null ? index : `:${textOf(node.key)}`}`
      return node.type === Fragment ? piecesOf(node.children as VNode[], key) : cloneVNode(node, { key })
    })
  return piecesOf
}

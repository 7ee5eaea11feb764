import { onActivated, onDeactivated, onScopeDispose } from 'vue'

/**
 * For what a component does after an `await`: has the customer been here all along? A kept-alive page that went to the
 * background has been left, too.
 *
 *     const presence = usePresence()
 *     const hasStayed = presence.begin()
 *     const reply = await send()
 *     if (hasStayed()) await router.push(reply.path)
 */
export function usePresence(onLeave?: () => void) {
  let isHere = true
  let departures = 0
  function leave() {
    isHere = false
    departures++
    onLeave?.()
  }
  onActivated(() => (isHere = true))
  onDeactivated(leave)
  onScopeDispose(leave)

  function begin() {
    const before = departures
    return () => isHere && departures === before
  }
  /** For all that has begun the customer counts as gone, although the component stays. */
  const interrupt = () => void departures++

  return { isHere: () => isHere, begin, interrupt }
}

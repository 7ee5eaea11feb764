import { getCurrentInstance, h, render, type Component } from 'vue'

let openings = 0

/**
 * For a function that opens a dialog by itself: what it shows needs no place in a template, and stands above the page.
 *
 *     const openDetached = useDetached() // in `setup`
 *     const remove = openDetached(PaymentDialog, { onClosed: () => remove() })
 */
export function useDetached() {
  const { appContext } = getCurrentInstance()!
  return function openDetached(component: Component, props: object) {
    const host = document.createElement('div')
    const tree = h(component, props)
    // A tree of its own counts its element ids from zero again: a label here would name a field of the page.
    tree.appContext = { ...appContext, config: { ...appContext.config, idPrefix: `detached${++openings}` } }
    render(tree, host)
    return () => render(null, host)
  }
}

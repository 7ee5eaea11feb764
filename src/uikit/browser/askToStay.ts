/**
 * For work that ends with the page, such as an upload: until the release that this returns, the browser asks before the customer
 * closes the tab or loads it anew.
 */
export function askToStay() {
  const ask = (event: BeforeUnloadEvent) => event.preventDefault()
  window.addEventListener('beforeunload', ask)
  return () => window.removeEventListener('beforeunload', ask)
}

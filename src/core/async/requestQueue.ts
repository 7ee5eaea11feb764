/** Requests one after the other, in the order in which they were added. */
export function useRequestQueue() {
  let last: Promise<unknown> = Promise.resolve()

  /** Ends as its own request does. One that fails holds up none behind it. */
  function addRequest<Reply>(request: () => Promise<Reply>) {
    const own = last.then(request)
    last = own.catch(() => {})
    return own
  }
  return { addRequest }
}

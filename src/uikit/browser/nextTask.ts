/**
 * Lets the browser answer a tap and draw before the work goes on: a phone builds a page in half a second, and taps wait for
 * the end of each piece. A timer would do too, but not in a hidden tab, where it takes a second.
 */
export const nextTask = () =>
  new Promise<void>((resolve) => {
    const { port1, port2 } = new MessageChannel()
    port1.onmessage = () => {
      port1.close()
      resolve()
    }
    port2.postMessage(undefined)
  })

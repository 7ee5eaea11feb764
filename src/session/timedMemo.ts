const lifetime = 5 * 60 * 60 * 1000

/** One result kept for five hours and shared while it is on its way. A failure is not kept. */
export function createTimedMemo<Result>(operation: () => Promise<Result>) {
  let held: { result: Result; expires: number } | undefined
  let pending: Promise<Result> | undefined

  function start() {
    const own = operation()
    pending = own
    const forget = () => void (pending === own && (pending = undefined))
    own.then((result) => {
      if (pending === own) held = { result, expires: Date.now() + lifetime }
      forget()
    }, forget)
    return own
  }
  return {
    execute: async () => (held && held.expires > Date.now() ? held.result : (pending ?? start())),
    /** A call that runs still settles for those who wait for it. */
    clear() {
      held = undefined
      pending = undefined
    },
  }
}

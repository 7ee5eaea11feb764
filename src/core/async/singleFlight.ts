const pending = new Map<string, Promise<unknown>>()

/** Callers that come while an operation of this name runs share its result. */
export function singleFlight<T>(key: string, operation: () => Promise<T>): Promise<T> {
  const running = pending.get(key) as Promise<T> | undefined
  if (running) return running
  const started = (async () => operation())().finally(() => pending.delete(key))
  pending.set(key, started)
  return started
}

/** Waits for the operation of this name, if one runs, however it ends. */
export const whenLanded = async (key: string) => void (await pending.get(key)?.catch(() => {}))

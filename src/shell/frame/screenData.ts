import { onScopeDispose } from 'vue'

const loaders = new Set<() => unknown>()

/** A screen says how it loads anew what it shows; the shell asks for it when the account changes under the screen. */
export function useScreenData(load: () => unknown) {
  loaders.add(load)
  onScopeDispose(() => void loaders.delete(load))
}

export const refreshScreenData = () => loaders.forEach((load) => load())

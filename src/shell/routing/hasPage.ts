import { router } from './router'

/** Whether the panel has a page at a path, for whomever. */
export const hasPage = (path: string) => router.resolve(path).name !== 'not-found'

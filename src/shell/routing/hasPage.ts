import { router } from './router'

/** Whether the panel has a page at a path: a link into a section that is still to come stays away until then. */
export const hasPage = (path: string) => router.resolve(path).name !== 'not-found'

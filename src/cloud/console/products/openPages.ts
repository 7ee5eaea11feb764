import { hasPage } from '@/shell/routing/hasPage'
import { isCloudPageOpen } from './cloudProducts'

/** Whether a link may lead there: the panel has the page, and the guard lets this customer in. */
export const leadsToPage = async (path: string) => hasPage(path) && (await isCloudPageOpen(path))

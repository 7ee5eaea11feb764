import { allBuilt } from './turns'

/** Before its last piece stands, a page is too short, and what comes in above moves the element away again. */
export async function scrollOnceBuilt(find: () => Element | null | undefined) {
  await allBuilt()
  find()?.scrollIntoView()
}

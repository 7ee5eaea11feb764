import { allBuilt } from './turns'

/** Scrolls to an element when the whole page is built: before that the page is too short, and later pieces move the element. */
export async function scrollOnceBuilt(find: () => Element | null | undefined) {
  await allBuilt()
  find()?.scrollIntoView()
}

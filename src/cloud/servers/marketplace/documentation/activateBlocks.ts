import { GlobalErrorHandler } from '@/core/errors/errorHandler'
import { sleep } from '@/uikit/utilities'
import { setUpCollapseBlock } from '../collapseBlock'
import { setUpCodeBlock } from './codeBlock'
import { create } from './elements'
import { setUpVideoBlock } from './videoBlock'

/** `life` ends when the page is closed. */
type SetUp = (block: HTMLElement, life: AbortSignal) => unknown

const groupSize = 3

/** A few in each task, or a long page would hold up the dialog. One that fails leaves the others alone. */
async function inBatches(blocks: HTMLElement[], setUp: SetUp, life: AbortSignal) {
  const start = async (block: HTMLElement) => setUp(block, life)
  for (let first = 0; first < blocks.length; first += groupSize) {
    await sleep(0)
    if (life.aborted) return
    for (const block of blocks.slice(first, first + groupSize)) start(block).catch(GlobalErrorHandler.handleError)
  }
}

/** Carousel and lightbox are fetched only for a page with pictures. */
const setUpImageBlock: SetUp = async (block, life) => (await import('./imageBlock')).setUpImageBlock(block, life)

/** Finds the web site's marks below `root`, and nowhere else. */
export function activateBlocks(root: HTMLElement, life: AbortSignal) {
  const all = (selector: string) => Array.from(root.querySelectorAll<HTMLElement>(selector))

  for (const list of all('.page-content ol')) {
    for (const item of Array.from(list.children)) item.append(create('span', '', ...Array.from(item.childNodes)))
    list.classList.add('_active')
  }
  return Promise.all([
    inBatches(all('.wp-block-zorun-code'), setUpCodeBlock, life),
    inBatches(all('.wp-block-zorun-video'), setUpVideoBlock, life),
    inBatches(all('.collapse-block'), setUpCollapseBlock, life),
    inBatches(all('.image-block'), setUpImageBlock, life),
  ])
}

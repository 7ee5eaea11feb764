import './collapseBlock.css'
import { animateProgress } from '@/uikit/utilities'
import { makePressable } from './documentation/elements'

const duration = () => (matchMedia('(prefers-reduced-motion: reduce)').matches ? 0 : 300)

/**
 * Makes a ".collapse-block" in markup from outside fold and unfold. The style sheet hides the body of a block without
 * "_open"; while it moves, inline styles hold.
 */
export function setUpCollapseBlock(block: HTMLElement, life: AbortSignal) {
  const trigger = block.querySelector<HTMLElement>('.collapse-block__trigger')
  const body = block.querySelector<HTMLElement>('.collapse-block__body-wrapper')
  if (!trigger || !body) return
  const { style } = body
  let stop = () => {}
  life.addEventListener('abort', () => stop())

  trigger.setAttribute('st', 'collapse-block-trigger')
  body.setAttribute('st', 'collapse-block-body')
  trigger.ariaExpanded = String(block.classList.contains('_open'))
  makePressable(trigger, () => {
    stop()
    const opens = block.classList.toggle('_open')
    trigger.ariaExpanded = String(opens)
    Object.assign(style, { visibility: 'visible', overflow: 'hidden', height: 'auto' })
    const height = body.offsetHeight
    const show = (share: number) => Object.assign(style, { height: `${height * share}px`, opacity: share })
    const end = () => Object.assign(style, { visibility: '', overflow: '', height: '', opacity: '' })
    show(opens ? 0 : 1)
    stop = animateProgress(show, duration(), end, (progress) => (opens ? progress : 1 - progress))
  })
}

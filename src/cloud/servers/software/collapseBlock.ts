import './collapseBlock.css'
import { animateProgress } from '@/uikit/utilities'

const duration = 300

/** Makes a ".collapse-block" in a software's description fold and unfold. */
export class CollapseBlock {
  private readonly block: Element
  private readonly trigger: HTMLElement | null
  private readonly body: HTMLElement | null
  private readonly listeners = new AbortController()
  private stopAnimation?: () => void

  constructor(block: Element) {
    this.block = block
    this.trigger = block.querySelector('.collapse-block__trigger')
    this.body = block.querySelector('.collapse-block__body-wrapper')
    this.body?.setAttribute('st', 'collapse-block-body')
    if (!this.trigger) return
    this.trigger.setAttribute('st', 'collapse-block-trigger')
    Object.assign(this.trigger, { role: 'button', tabIndex: 0, ariaExpanded: block.classList.contains('_open') })
    const { signal } = this.listeners
    this.trigger.addEventListener('click', (event) => this.toggle(event), { signal })
    this.trigger.addEventListener('keydown', (event) => ['Enter', ' '].includes(event.key) && this.toggle(event), {
      signal,
    })
  }

  release() {
    this.stopAnimation?.()
    this.listeners.abort()
  }

  private toggle(event: Event) {
    const { body, trigger } = this
    if (!body || !trigger) return
    event.preventDefault()
    this.stopAnimation?.()
    const isOpen = this.block.classList.toggle('_open')
    trigger.ariaExpanded = String(isOpen)
    if (matchMedia('(prefers-reduced-motion: reduce)').matches) return

    Object.assign(body.style, { height: 'auto', overflow: 'hidden', visibility: 'visible' })
    const height = body.offsetHeight
    function show(progress: number) {
      const share = isOpen ? progress : 1 - progress
      Object.assign(body!.style, { height: `${height * share}px`, opacity: share })
    }
    show(0)
    this.stopAnimation = animateProgress(show, duration, () =>
      Object.assign(body.style, { height: '', overflow: '', visibility: '', opacity: '' }),
    )
  }
}

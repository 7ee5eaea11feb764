import { t } from '@/core/text/i18n'
import { create, createIconButton, readBlockOptions } from './elements'

function createCopyButton(text: string) {
  const message = create('span', 'code-block-success-msg', t('Скопировано'))
  message.setAttribute('role', 'status')
  const button = createIconButton('code-block-copy-icon', 'copy-16-outlined', t('Скопировать'))
  let timer: ReturnType<typeof setTimeout> | undefined
  button.addEventListener('click', async () => {
    try {
      await navigator.clipboard.writeText(text)
    } catch {
      return
    }
    message.classList.add('_show')
    clearTimeout(timer)
    timer = setTimeout(() => message.classList.remove('_show'), 2000)
  })
  return create('div', 'code-block-wrapper', message, button)
}

/** A listing can be read and copied at once; its colours follow, where its language is known. */
export async function setUpCodeBlock(found: HTMLElement) {
  const isBare = found.tagName === 'PRE'
  const mode = String(readBlockOptions(isBare ? found : found.querySelector('pre'), 'data-options')?.mode ?? '')
  const text = found.querySelector('code')?.textContent ?? ''

  const block = isBare ? create('div', 'wp-block-zorun-code code-block') : found
  if (isBare) found.replaceWith(block)
  const code = create('code', '', text)
  const listing = Object.assign(create('pre', '', code), { tabIndex: 0 }) // it scrolls
  // The prompt is no part of a command.
  block.replaceChildren(listing, createCopyButton(mode === 'shell' ? text.replace(/^\$\s/gm, '') : text))

  if (mode) code.replaceChildren(...(await (await import('@/uikit/code/highlight')).highlight(text, mode)))
}

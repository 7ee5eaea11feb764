/** The page is markup from outside, so its blocks are built by hand. */
import { drawIcon, loadIcon } from '@/uikit/pictures/icons'

export function create<Tag extends keyof HTMLElementTagNameMap>(
  tag: Tag,
  className: string,
  ...content: (Node | string)[]
) {
  const element = document.createElement(tag)
  if (className) element.className = className
  element.append(...content)
  return element
}

export function createIconButton(className: string, icon: string, label: string) {
  const button = Object.assign(create('button', className), { type: 'button', title: label, ariaLabel: label })
  void loadIcon(icon).then(() => button.append(drawIcon(icon, { width: 16, height: 16 }) ?? ''))
  return button
}

/** Lets the keyboard press what the page has written as plain text or as a picture. */
export function makePressable(element: HTMLElement, press: () => void) {
  element.setAttribute('role', 'button')
  element.tabIndex = 0
  element.addEventListener('click', press)
  element.addEventListener('keydown', (event) => {
    if (event.target !== element || (event.key !== 'Enter' && event.key !== ' ')) return
    event.preventDefault()
    press()
  })
}

/** Nothing when the attribute is missing or holds no JSON record. */
export function readBlockOptions(element: Element | null, attribute: string): Record<string, unknown> | undefined {
  try {
    const options = JSON.parse(element?.getAttribute(attribute) ?? '')
    return options && typeof options === 'object' ? options : undefined
  } catch {
    return undefined
  }
}

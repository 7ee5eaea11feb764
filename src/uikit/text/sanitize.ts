import DOMPurify from 'dompurify'
import { linkAttributes } from '@/core/links/addresses'

const leadsToNoPage = /^(mailto:|tel:|#)/i
/** With any other style, or a class that lifts it off the page, an element could cover the panel with a false one. */
const harmlessStyle =
  /^(text-|font|color$|background-color$|(max-)?(width|height)$|vertical-align$|list-style|padding|border)/
const liftsOff = /(^|:)(fixed|absolute|sticky|(v|zui)-.*)$/

function keepInPlace(element: HTMLElement | SVGElement) {
  for (const name of [...element.style]) if (!harmlessStyle.test(name)) element.style.removeProperty(name)
  for (const name of [...element.classList]) if (liftsOff.test(name)) element.classList.remove(name)
}

DOMPurify.addHook('afterSanitizeAttributes', (node) => {
  const element = node as HTMLElement | SVGElement
  if (element.hasAttribute('style') || element.hasAttribute('class')) keepInPlace(element)
  // Links within drawings and maps of pictures too.
  const address = element.getAttribute('href') ?? element.getAttribute('xlink:href')
  if (!['a', 'area'].includes(element.localName) || address === null || leadsToNoPage.test(address)) return
  for (const name of ['href', 'xlink:href']) element.removeAttribute(name)
  for (const [name, value] of Object.entries(linkAttributes(address) ?? {})) element.setAttribute(name, value)
})

/** Markup without what could run, bring style sheets, ask for input or cover the page. Links to other sites open beside the panel. */
export const sanitize = (markup: string) =>
  DOMPurify.sanitize(markup, {
    ADD_ATTR: ['target', 'st'],
    FORBID_TAGS: ['style', 'form', 'input', 'textarea', 'select', 'button', 'dialog'],
  })

import DOMPurify from 'dompurify'
import { linkAttributes } from '@/core/links/addresses'

const leadsToNoPage = /^(mailto:|tel:|#)/i

DOMPurify.addHook('afterSanitizeAttributes', (element) => {
  const address = element.getAttribute('href')
  if (element.tagName !== 'A' || address === null || leadsToNoPage.test(address)) return
  element.removeAttribute('href')
  for (const [name, value] of Object.entries(linkAttributes(address) ?? {})) element.setAttribute(name, value)
})

/** Markup without what could run, bring style sheets or ask for input. Links to other sites open beside the panel. */
export const sanitize = (markup: string) =>
  DOMPurify.sanitize(markup, {
    ADD_ATTR: ['target', 'st'],
    FORBID_TAGS: ['style', 'form', 'input', 'textarea', 'select', 'button'],
  })

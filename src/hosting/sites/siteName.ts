import { toAsciiDomain } from '@/core/text/domainNames'
import { t } from '@/core/text/i18n'
import { trimmed } from '@/uikit/fields/typed'

const longest = 64

export const describeSiteName = () =>
  `${t('Имя сайта может содержать только символы английского алфавита и символы')} "-", ".", "_"`

/** True, or what is wrong with the name of a new site: it is a directory too. */
export function siteNameRule(value: unknown) {
  const name = trimmed(value)
  if (name.length > longest) return t('Слишком длинное имя сайта')
  if (name.startsWith('.')) return t('Невозможно создать сайт с таким названием')
  return /^[a-z\d._-]+$/i.test(name) || describeSiteName()
}

/** For a site that is made along with something else. In ASCII a Cyrillic name can be too long; "-12" must still fit behind it. */
export const siteNameFor = (domain: string) => toAsciiDomain(domain).slice(0, longest - 3)

import { parseAddress } from '@/core/links/addresses'
import { t } from '@/core/text/i18n'
import type { VpsInfo } from '@/service-definitions/vps.v1'
import { useValidators } from '@/uikit/fields/validators'
import { readLine } from '@/uikit/fields/typed'

const { validateRequired, validateMaxLength } = useValidators()

export const imageExtensions = ['img', 'iso', 'qcow2', 'raw', 'vdi', 'vhd', 'vhdx', 'vmdk']
const smallestFile = 42 * 2 ** 20
/** The largest file and the largest server disk that can become an image. */
export const mostGigabytes = 480

export const nameRules = [
  validateRequired,
  validateMaxLength(255),
  (name: string) =>
    /^[a-z\d .-]+$/i.test(name) ||
    t('Допускаются только символы латинского алфавита, цифры, дефисы (-), точки (.) и пробелы'),
]

export function validateFile(file?: Pick<File, 'name' | 'size'> | null) {
  if (!file) return validateRequired('')
  const extension = file.name.split('.').at(-1)!.toLowerCase()
  if (!imageExtensions.some((known) => extension.includes(known))) return t('Выбран файл с неверным расширением')
  if (file.size > mostGigabytes * 2 ** 30)
    return t('Превышен максимально допустимый размер файла. Лимит составляет\u00A0480 ГБ.')
  return file.size >= smallestFile || t('Размер файла должен быть больше 42 МБ.')
}

export function validateLink(link: string) {
  if (!link.trim()) return validateRequired(link)
  const url = parseAddress(link)
  if (!url) return t('Указанная строка не является валидным URL')
  return ['http:', 'https:'].includes(url.protocol) || t('Поддерживаются только схемы https и http')
}

/** What is left of a server's or a file's name that an image may bear. */
export const suggestName = (source: string | undefined, fallback: string) =>
  readLine((source ?? '').replace(/[^a-z\d .-]/gi, '')).replace(/\.{2,}/g, '.') || fallback

/**
 * Image names are Latin, and of a Cyrillic one hardly a digit would be left: the image gets the name in the server's
 * address.
 */
export const suggestServerName = ({ display_name = '', slug }: Pick<VpsInfo, 'display_name' | 'slug'>) =>
  suggestName(/[а-яё]/i.test(display_name) ? slug : display_name, slug)

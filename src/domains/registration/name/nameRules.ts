/** What can be said against a name without asking anybody. */
import { t } from '@/core/text/i18n'
import type { Zone } from '@/service-definitions/domainRegistrar.v1'
import { toDomainKey, toShownName } from '../../domainRules'
import { giftTerms, splitFqdn } from '../registerDomain'

const cyrillic = 'а-яёіјғҕҗҙҡңҥҫүһӏәӗӘӝӟӥӧөӱӳӵӹ' // ru only
const letter = `\\da-z${cyrillic}`
const allowedName = new RegExp(`^[${letter}.-]*$`, 'i')
const label = new RegExp(`^[${letter}][${letter}-]{0,61}[${letter}]$`, 'i')
const cyrillicName = new RegExp(`^[\\d${cyrillic}.-]{1,66}$`, 'i')

const minLength = (zone: string) => (zone === 'pro' ? 3 : 2)
const maxLength = 63

export const isValidLabel = (name: string) => label.test(name)
export const isInternational = (name: string) => toDomainKey(name) !== name.toLowerCase()

/** One letter typed in the other layout makes another name, which looks the same and which nobody can type. */
const mixesAlphabets = (name: string) => /[a-z]/i.test(name) && new RegExp(`[${cyrillic}]`, 'i').test(name)
const mixedAlphabets = () => t('В имени смешаны кириллица и латиница. Проверьте раскладку клавиатуры')

const wrongCharacters = () => t('Доменное имя может содержать только буквы, цифры, дефис и точку')

export function findNameFault(fqdn: string, zone: Zone | null) {
  const { name, zone: zonePart } = splitFqdn(fqdn)
  if (!allowedName.test(fqdn)) return wrongCharacters()
  if (isValidLabel(name) && !zonePart) return t('Укажите имя вместе с зоной, например example.ru')
  if (!isValidLabel(name) || (zonePart === 'ru' && name.slice(2, 4) === '--')) return t('Некорректный домен')
  if (!zone) return t('Зона недоступна для регистрации')
  if (toDomainKey(name).length > maxLength || name.length < minLength(zone.name))
    return t('Некорректная длина домена для данной зоны')
  const isCyrillicZone = toShownName(zone.name) === 'рф' // ru only
  if (isCyrillicZone && !cyrillicName.test(fqdn)) return t('Разрешены только символы кириллицы')
  if (isInternational(name) && !zone.is_idn) return t('Разрешены только символы латиницы')
  if (mixesAlphabets(name)) return mixedAlphabets()
}

export function findGiftFault(fqdn: string) {
  const { name, zone } = splitFqdn(fqdn)
  if (!allowedName.test(name)) return wrongCharacters()
  if (!isValidLabel(name)) return t('Некорректный домен')
  if (mixesAlphabets(name)) return mixedAlphabets()
  if (zone !== giftTerms.targetZone)
    return t('В рамках акции можно зарегистрировать только домены в зоне {0}', [
      `.${giftTerms.targetZone.toUpperCase()}`,
    ])
}

/** Years. */
export function periodsOf(zone: Zone | null) {
  const first = Math.max(zone?.min_period ?? 0, 1)
  const last = Math.max(zone?.max_period ?? 0, first)
  return Array.from({ length: last - first + 1 }, (_, index) => first + index)
}

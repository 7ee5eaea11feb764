import { currentLocale } from './i18n'

/** Of a text that the back end sends twice, as `name` and `name_en`. A missing translation leaves the Russian. */
export function inLanguage<Name extends string>(
  record: Partial<Record<NoInfer<Name | `${Name}_en`>, string>> | undefined,
  name: Name,
): string {
  return (currentLocale() !== 'ru' && record?.[`${name}_en`]) || record?.[name] || ''
}

import { currentLocale } from './i18n'

type Translated<Name extends string> = Partial<Record<NoInfer<Name | `${Name}_ru` | `${Name}_en`>, string>>

/**
 * Of a text that the back end sends twice, as `name` and `name_en` or as `label_ru` and `label_en`. A missing translation
 * leaves the Russian.
 */
export function inLanguage<Name extends string>(record: Translated<Name> | undefined, name: Name): string {
  return (currentLocale() !== 'ru' && record?.[`${name}_en`]) || record?.[name] || record?.[`${name}_ru`] || ''
}

import { currentLocale, t } from '@/core/text/i18n'
import { SearchEngine, type LocalizedName } from '@/service-definitions/rankTracker.v1'

export function pickLocalizedName(names: LocalizedName[] = []) {
  const inLanguage = (code: string) => names.find(({ language, value }) => language === `LANGUAGE_${code}` && value)
  return (inLanguage(currentLocale().toUpperCase()) ?? inLanguage('RU') ?? inLanguage('EN') ?? names[0])?.value ?? ''
}

export const describeEngine = (engine?: SearchEngine) =>
  engine === SearchEngine.SEARCH_ENGINE_YANDEX
    ? { name: t('Яндекс'), logo: '/assets/img/cloudservices/serp/yandex-logo.png' }
    : { name: 'Google', logo: '/assets/img/cloudservices/serp/google-logo.png' }

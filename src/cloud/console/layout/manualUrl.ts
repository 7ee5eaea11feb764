import { settings } from '@/config'
import { currentLocale } from '@/core/text/i18n'

/** An article of the knowledge base's manual, in the language of the interface. */
export const manualUrl = (article: string) => `${settings.knowledgeBaseUrl}/${currentLocale()}/kb/manual/${article}`

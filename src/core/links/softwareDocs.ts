import { PagesServiceHttpClient } from '@/service-definitions/website'
import { createServiceClient } from '../transport/clients'
import { RequestError } from '../errors/errors'
import { currentLocale } from '../text/i18n'

/** The provider's page about a piece of marketplace software, from its public site; nothing when there is none. */
export async function loadSoftwareDocs(name = '') {
  const language = currentLocale()
  try {
    const { page } = await createServiceClient(PagesServiceHttpClient).browse(
      { language, path: `/cloud/marketplace/${encodeURIComponent(name)}` },
      { headers: { 'accept-language': language, authorization: null } }, // the public site must not get the session token
    )
    return page
  } catch (error) {
    if (error instanceof RequestError && error.statusCode === 404) return undefined
    throw error
  }
}

/** The changes of a resource's settings. Each gives the changed record, or throws. */
import { readDomainTrouble, useServiceChanges, type DomainTrouble } from '@/cloud/console'
import { accept, RefusalError } from '@/core/errors/refusals'
import { t } from '@/core/text/i18n'
import { createServiceClient } from '@/core/transport/clients'
import type { Service } from '@/service-definitions/cloud.v1'
import { CdnServiceHttpClient, type Settings } from '@/service-definitions/cloudCdn.v1'
import { domainLines } from '../create/orderRefusal'
import { attachedNames } from '../resource'
import { normalizeCdnSettings } from './cdnSettings'

const client = () => createServiceClient(CdnServiceHttpClient)

/** The back end takes all settings at once: the edited part goes into the newest. */
export const saveCdnSetting = (id: string, edit: (newest: Settings) => Partial<Settings>) =>
  useServiceChanges().edit(id, async (service): Promise<Service> => {
    if (!service.cdn) throw new RefusalError()
    const newest = normalizeCdnSettings(service.cdn.settings)
    const request = client().changeSetting({ service_id: id, settings: { ...newest, ...edit(newest) } })
    return { ...service, cdn: await accept(request, 'cdn', { INVALID_OPTION: t('Некорректная опция') }) }
  })

/**
 * All names go out at once: `chosen`, and of those attached now what the customer hasn't `seen`. A refusal that can be
 * mended is given instead of thrown.
 */
export const attachResourceDomains = (service_id: string, chosen: string[], seen: string[]) =>
  useServiceChanges().edit(service_id, async (service): Promise<{ changed?: Service; trouble?: DomainTrouble }> => {
    const domain = [...chosen, ...attachedNames(service.cdn).filter((name) => !seen.includes(name))]
    const request = client().changeResourceDomains({ service_id, domain })
    const reply = await request
    // These refusals stand beside `error`.
    const refused = !reply?.resource_domain && reply?.domain_errors
    const trouble = refused && (await readDomainTrouble(refused.domain_error ?? []))
    if (trouble) return { trouble }
    const failure = t('Не удалось прикрепить поддомен к CDN')
    if (refused) throw new RefusalError(undefined, {}, failure + domainLines(refused.domain_error))
    const { resource_domain } = await accept(request, 'resource_domain', {}, failure)
    return { changed: { ...service, cdn: { ...service.cdn, resource_domain } } }
  })

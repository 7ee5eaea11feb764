/** The changes of a resource's settings. Each gives the changed record, or throws. */
import { readCloudService, readDomainTrouble, useServiceChanges, type DomainTrouble } from '@/cloud/console'
import { unlessDone } from '@/core/errors/lostReply'
import { accept, RefusalError } from '@/core/errors/refusals'
import { t } from '@/core/text/i18n'
import { createServiceClient } from '@/core/transport/clients'
import type { Service } from '@/service-definitions/cloud.v1'
import { CdnServiceHttpClient, type ReceivedSettings, type Settings } from '@/service-definitions/cloudCdn.v1'
import { domainLines } from '../create/orderRefusal'
import { attachedNames } from '../resource'
import { normalizeCdnSettings } from './cdnSettings'

const client = () => createServiceClient(CdnServiceHttpClient)

const inWords = (settings?: ReceivedSettings) => JSON.stringify(normalizeCdnSettings(settings))

/** The back end takes all settings at once: the edited part goes into the newest. */
export const saveCdnSetting = (id: string, edit: (newest: Settings) => Partial<Settings>) =>
  useServiceChanges().edit(id, async (service): Promise<Service> => {
    if (!service.cdn) throw new RefusalError()
    const newest = normalizeCdnSettings(service.cdn.settings)
    const settings = { ...newest, ...edit(newest) }
    async function findSaved() {
      const cdn = (await readCloudService(id))?.cdn
      return cdn && inWords(cdn.settings) === inWords(settings) && cdn
    }
    const request = client().changeSetting({ service_id: id, settings })
    const refusals = { INVALID_OPTION: t('Некорректная опция') }
    return { ...service, cdn: await accept(request, 'cdn', refusals).catch(unlessDone(findSaved)) }
  })

/**
 * All names go out at once: `chosen`, and of those attached now what the customer hasn't `seen`. A refusal that can be
 * mended is given instead of thrown.
 */
export const attachResourceDomains = (service_id: string, chosen: string[], seen: string[]) =>
  useServiceChanges().edit(service_id, async (service): Promise<{ changed?: Service; trouble?: DomainTrouble }> => {
    const domain = [...chosen, ...attachedNames(service.cdn).filter((name) => !seen.includes(name))]
    async function findAttached() {
      const cdn = (await readCloudService(service_id))?.cdn
      return cdn && attachedNames(cdn).sort().join(' ') === [...domain].sort().join(' ') && cdn
    }
    const request = client().changeResourceDomains({ service_id, domain })
    const reply = await request.catch(() => undefined)
    // These refusals stand beside `error`.
    const refused = !reply?.resource_domain && reply?.domain_errors
    const trouble = refused && (await readDomainTrouble(refused.domain_error ?? []))
    if (trouble) return { trouble }
    const failure = t('Не удалось прикрепить поддомен к CDN')
    if (refused) throw new RefusalError(undefined, {}, failure + domainLines(refused.domain_error))
    const { resource_domain } = await accept(request, 'resource_domain', {}, failure).catch(unlessDone(findAttached))
    return { changed: { ...service, cdn: { ...service.cdn, resource_domain } } }
  })

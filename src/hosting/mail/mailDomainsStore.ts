import { computed } from 'vue'
import { accept, ifNotFound } from '@/core/errors/refusals'
import { createServiceClient } from '@/core/transport/clients'
import { DomainServiceHttpClient } from '@/service-definitions/mailProtected.v1'
import type { RequestOptions } from '@/service-definitions/request'
import { defineTopicStore } from '@/session/topicStore'
import { toDomainParams, toMailDomain, type MailDomain } from './mailModel'
import { domainMailRefusals } from './refusals'

/** The mail domains, and the parameters of the one that was opened last. */
export const useMailDomainsStore = defineTopicStore('mailDomains', (topic) => {
  const service = createServiceClient(DomainServiceHttpClient)

  /** Only reads: the sites join it to their own list. */
  async function readDomainsList(options?: RequestOptions) {
    const { domain = [] } = await service.getDomains({}, options)
    return domain.map(toMailDomain)
  }

  const domains = topic.resource({ empty: (): MailDomain[] => [], read: readDomainsList, showsKnownFirst: true })
  const params = topic.resource({
    empty: toDomainParams,
    read: async (options, id: number) =>
      toDomainParams((await service.getDomainParams({ domain_id: String(id) }, options)).domain_params),
  })

  const setDomainForwardMail = ({ id }: MailDomain, email: string) =>
    params.change(
      () => accept(service.setDomainDefaultMailbox({ domain_id: String(id), email }), 'success', domainMailRefusals()),
      {
        key: id,
        show: (known) => ({ ...known, domain_mail: email }),
        reload: true,
      },
    )

  const deleteDomainMail = ({ id }: MailDomain) =>
    params.change(() => service.resetDomainDefaultMailbox({ domain_id: String(id) }).catch(ifNotFound()), {
      key: id,
      show: (known) => ({ ...known, domain_mail: '' }),
      reload: true,
    })

  return {
    domains,
    params,
    domainsList: computed(() => domains.data),
    domainParams: computed(() => params.data),
    readDomainsList,
    loadDomainsList: () => domains.load(),
    loadDomainParams: ({ id }: MailDomain) => params.load(id),
    setDomainForwardMail,
    deleteDomainMail,
  }
})

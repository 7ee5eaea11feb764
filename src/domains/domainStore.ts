import { computed, watch } from 'vue'
import { accept, RefusalError, unlessRefused } from '@/core/errors/refusals'
import { createServiceClient } from '@/core/transport/clients'
import { freshReadOptions } from '@/core/transport/requestPresets'
import { DomainPersonType, type DomainPerson, type PersonControl } from '@/service-definitions/domainPersons'
import {
  PersonServiceHttpClient,
  TransferServiceHttpClient,
  ZoneServiceHttpClient,
  type RegistrarPerson,
} from '@/service-definitions/domainRegistrar.v1'
import { DomainWhoisError, LegacyDomainsClient, type NameServer } from '@/service-definitions/domains.legacy'
import type { RequestOptions } from '@/service-definitions/request'
import { AdministratorServiceHttpClient } from '@/service-definitions/vinta.v1'
import { useCustomerStore } from '@/session/customer'
import { defineTopicStore } from '@/session/topicStore'
import { useEmitter } from '@/shell/emitter'
import { indexDomains, joinOrders, toDomain, withFacts, type Domain } from './domainModel'
import { getZonePrice, toDomainKey } from './domainRules'
import { groupPersonControls, isEsiaConfirmed } from './persons/administrators'
import { readLegalEntityFlag, writeLegalEntityFlag } from './persons/legalEntityFlag'
import {
  addOutdated,
  readOutdatedFields,
  withoutOutdated,
  writeOutdatedFields,
  type OutdatedFields,
} from './persons/outdatedFields'
import { transferCheckRefusals } from './refusals'

const newYearPromo = { ends: new Date(2026, 0, 1), price: 119, zones: ['ru', 'xn--p1ai'] }

/**
 * All that the panel knows of the customer's domains. Names are in ASCII; `name` is the one to show.
 *
 * Each list is a resource, and a change goes through the one that it touches:
 *
 *     await store.domainList.change(() => sendRenewal(domain))
 */
export const useDomainStore = defineTopicStore('domain', (topic) => {
  const { customer } = useCustomerStore()
  const legacy = createServiceClient(LegacyDomainsClient)

  /** The older panel writes an empty list in more ways than one. */
  const asList = <Item>(reply: Item[] | null | undefined) => (Array.isArray(reply) ? reply : [])
  const list = <Item>(read: (options: RequestOptions) => Promise<Item[]>, showsKnownFirst = false) =>
    topic.resource({ empty: (): Item[] => [], read, showsKnownFirst })

  // Zones

  const registerZoneList = list(
    async (options) => asList((await createServiceClient(ZoneServiceHttpClient).findAll({}, options)).zone),
    true,
  )
  const addZoneList = list(async (options) => asList(await legacy.loadAddZones({}, options)), true)

  const findRegisterZone = (name: string) =>
    registerZoneList.data.find((zone) => toDomainKey(zone.name) === toDomainKey(name))

  /** By a domain's `tld_id`. Null: no such zone; absent: the provider registers no names in it. */
  function getRegisterZoneById(id: number | undefined) {
    const addZone = addZoneList.data.findLast((zone) => zone.id === id)
    return addZone ? findRegisterZone(addZone.zone) : null
  }

  const promoNewYear2026IsActive = computed(
    () =>
      newYearPromo.zones.every((name) => getZonePrice(findRegisterZone(name)).price === newYearPromo.price) &&
      new Date() < newYearPromo.ends,
  )

  // Domains

  const domainList = list(
    async (options) => joinOrders(asList(await legacy.loadDomains({}, options)).map(toDomain)),
    true,
  )
  const moveOrderList = list(async (options) =>
    asList(await legacy.getMoveOrders({}, options)).map((order) => ({ ...order, domain: toDomainKey(order.domain) })),
  )
  /** The sites that a domain can be bound to. */
  const siteList = list(async (options) => asList((await legacy.getSiteList({}, options)).sites), true)

  const unansweredMoves = (side: 'from' | 'to') =>
    moveOrderList.data.filter(({ params }) => params.stage === 'unconfirmed' && params[side] === customer.getLogin())

  /** With their outgoing moves, which the list itself does not tell. */
  const domains = computed(() => {
    const outgoing = unansweredMoves('from')
    return domainList.data.map((domain): Domain => {
      const order = outgoing.find((order) => order.domain === domain.fqdn)
      return order ? { ...domain, move_order_id: order.params.orderID, move_order_to: order.params.to } : domain
    })
  })
  const index = computed(() => indexDomains(domains.value))
  const find = (name: string) => index.value.byFqdn.get(toDomainKey(name))

  const domainsDnsServers = topic.state<{ domain: Domain; servers: NameServer[] }[]>(() => [])

  /** Takes over what the DNS section was told; a field of the wrong type changes nothing. */
  function setDomainDnsServers(
    domain: Domain,
    { ns, isOur, dozuz }: { ns?: NameServer[]; isOur?: boolean; dozuz?: number },
  ) {
    const facts = {
      ...(Array.isArray(ns) && { ns }),
      ...(typeof isOur === 'boolean' && { our_ns: isOur }),
      ...(typeof dozuz === 'number' && { dozuz }),
    }
    domainList.update((all) => withFacts(all, domain.fqdn, facts))
    const entry = { domain: { ...domain, ...facts }, servers: asList(ns) }
    const place = domainsDnsServers.value.findIndex((known) => known.domain.id === domain.id)
    if (place < 0) domainsDnsServers.value.push(entry)
    else domainsDnsServers.value[place] = entry
  }

  /** Asks the registry who holds the domain. The record stays as it is. */
  async function setDomainTransferStatus({ fqdn, tld_id, registered, registrar }: Domain) {
    const reply = await legacy.checkDomainTransferAvailable({ fqdn, tld_id })
    const answer = (newTransferStatus: Pick<Domain, 'registered' | 'registrar'>, isWhoisFailed = false) => ({
      isWhoisFailed,
      newTransferStatus,
    })
    if (reply.result === 'success') return answer({ registered: true, registrar: reply.registrar ?? '' })
    const code = Number(reply.code)
    if (code === DomainWhoisError.LookupFailed) return answer({ registered, registrar }, true)
    if (code === DomainWhoisError.NotRegistered) return answer({ registered: false, registrar })
    return answer({ registered: true, registrar: 'other' })
  }

  /** The same, and puts the answer into the domain list. */
  async function checkRegistration(domain: Domain) {
    const answer = await setDomainTransferStatus(domain)
    if (!answer.isWhoisFailed) domainList.update((all) => withFacts(all, domain.fqdn, answer.newTransferStatus))
    return answer
  }

  /** How the transfer of a name to the provider can be paid; throws why there can be none. */
  function checkDomainTransferStatus(name: string) {
    const request = createServiceClient(TransferServiceHttpClient).check(
      { fqdn: toDomainKey(name) },
      freshReadOptions(),
    )
    return accept(request, 'success', (error) => {
      const refusals = transferCheckRefusals()
      return new RefusalError(error && Object.hasOwn(refusals, error.code) ? error.code : '_', refusals)
    })
  }

  // Registrants and administrators

  /** An empty reply doesn't prove that those known are gone: a form would save them a second time. */
  const keeping = (known: unknown[], options: RequestOptions): RequestOptions => ({
    ...options,
    refusesEmpty: options.refusesEmpty || known.length > 0,
  })
  const personList = list<RegistrarPerson>(async (options) => {
    const reply = await createServiceClient(PersonServiceHttpClient).findAll({}, keeping(personList.data, options))
    const persons = asList(reply.person)
    outdatedFields.value = await topic.unlessLeft(readOutdatedFields(persons.map(({ id }) => id)))
    return persons
  })
  const outdatedFields = topic.state(() => new Map<string, OutdatedFields>())
  const withoutOutdatedFields = (person: RegistrarPerson) =>
    withoutOutdated(person, outdatedFields.value.get(person.id))
  /** `persons/corrections.ts` calls it. */
  function noteOutdated(saved: RegistrarPerson, corrected: string[], groups: string[][]) {
    const fields = addOutdated(outdatedFields.value.get(saved.id), saved, corrected, groups)
    outdatedFields.value.set(saved.id, fields)
    writeOutdatedFields(saved.id, fields)
    return withoutOutdatedFields(saved)
  }
  const personControlList = list(async (options): Promise<PersonControl[]> =>
    asList(await legacy.loadPersonControls({}, keeping(personControlList.data, options))).map((control) => ({
      ...control,
      fqdn: toDomainKey(control.fqdn),
      // What a person has none of may come as null, such as an organisation's address.
      person: JSON.parse(JSON.stringify(control.person ?? {}), (_, part: unknown) => part ?? undefined) as DomainPerson,
    })),
  )
  const changeOrderList = list(async (options) => {
    const reply = await unlessRefused(createServiceClient(AdministratorServiceHttpClient).getChangeOrders({}, options))
    return asList(reply?.success?.change_administrator_order).map((order) => ({
      ...order,
      fqdn: asList(order.fqdn).map(toDomainKey),
    }))
  })

  function getPersonControlsByDomainFqdn(name: string) {
    const main = find(name)?.main
    return personControlList.data.filter(({ fqdn }) => fqdn === main?.fqdn)
  }

  const hasLegalEntity = () =>
    personControlList.data.some(({ person }) => person.person_type === DomainPersonType.LegalEntity)
  watch(
    () => (personControlList.isLoaded ? hasLegalEntity() : undefined),
    (has) => has !== undefined && writeLegalEntityFlag(customer.getId(), has),
  )

  /** Whether an organisation holds one of the domains; asks the back end only when this browser does not know yet. */
  async function ensureHasLegalEntityDomains() {
    const known = await readLegalEntityFlag(customer.getId())
    if (known !== undefined) return known
    await personControlList.load()
    return hasLegalEntity()
  }

  // A certificate has arrived, a registry has answered, another section has made a site.
  useEmitter().on(({ name }) => {
    if (name !== 'customer.cp.cache.generate') return
    for (const resource of [domainList, moveOrderList, siteList, personControlList, changeOrderList])
      void resource.refresh()
  }, false)

  return {
    registerZoneList,
    registerZones: computed(() => registerZoneList.data),
    loadRegisterZones: () => registerZoneList.load(),
    addZoneList,
    addZones: computed(() => addZoneList.data),
    loadAddZones: () => addZoneList.load(),
    findRegisterZone,
    getRegisterZoneById,
    promoNewYear2026IsActive,

    domainList,
    domains,
    loadDomains: () => domainList.load().then(() => domains.value),
    /** A subdomain comes as a domain of its own, here and by id. */
    getDomainByFqdn: (name: string) => find(name)?.domain,
    getDomainById: (id: number | string) => index.value.byId.get(String(id))?.domain,
    getMainDomainByFqdn: (name: string) => find(name)?.main,
    moveOrderList,
    incomingMoveOrders: computed(() => unansweredMoves('to')),
    siteList,
    domainsDnsServers,
    setDomainDnsServers,
    setDomainTransferStatus,
    checkRegistration,
    checkDomainTransferStatus,

    personList,
    /** Fields that are out of date are left out: see `persons/outdatedFields.ts`. */
    persons: computed(() => personList.data.map(withoutOutdatedFields)),
    loadPersons: () => personList.load(),
    noteOutdated,
    personControlList,
    personControls: computed(() => personControlList.data),
    loadPersonControls: () => personControlList.load(),
    getPersonControlsByDomainFqdn,
    getGroupedPersonControls: () => groupPersonControls(personControlList.data),
    hasUnconfirmedEsiaAdministrators: computed(() =>
      personControlList.data.some(({ person }) => !isEsiaConfirmed(person)),
    ),
    ensureHasLegalEntityDomains,
    changeOrderList,
    adminsChangeOrders: computed(() => changeOrderList.data),
    loadAdminsChangeOrders: () => changeOrderList.load(),
  }
})

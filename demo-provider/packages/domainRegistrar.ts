/*
 * Answers the registrar's services for one account. Registrants, registration, renewal and
 * transfers are handed to handlers from the account's domain modules, while zones and name servers
 * are answered here. Name servers are read from and written to the domain's registration, the same
 * record that the DNS section uses.
 */
import {
  NsServiceHttpClient,
  PersonServiceHttpClient,
  RegistrationServiceHttpClient,
  RenewServiceHttpClient,
  TransferServiceHttpClient,
  ZoneServiceHttpClient,
} from '@/service-definitions/domainRegistrar.v1'
import { refuse, registrationHandlers, renewHandlers } from '../account/domains/orders'
import { providerNameServers } from '../account/domains/portfolio'
import { findByName, registrationOf } from '../account/domains/records'
import { registrantHandlers } from '../account/domains/registrants'
import { transferHandlers } from '../account/domains/transfers'
import { registerZones } from '../account/domains/zones'
import { implement } from '../server/implement'

const zone = implement(ZoneServiceHttpClient, {
  // An unknown name gives an answer without a zone, not an error.
  findOne: ({ name }) => ({ zone: registerZones.find((zone) => zone.name === name) }),
  findAll: () => ({ zone: registerZones }),
})

const ns = implement(NsServiceHttpClient, {
  getNs({ fqdn }, world, call) {
    // A domain the account doesn't have ends in 404; one without name servers gives an empty list.
    const { ns = [] } = registrationOf(world, findByName(world, fqdn) ?? call.fail(404))
    return { ns_server: ns.map(({ name, ip }) => ({ server: name, ip })) }
  },
  updateNs({ fqdn, ns_server }, world, call) {
    const registration = registrationOf(world, findByName(world, fqdn) ?? call.fail(404))
    if (ns_server.length < 2 || ns_server.length > 13) return refuse('INVALID_NS_COUNT')
    registration.ns = ns_server.map(({ server, ip }) => ({ name: server, ip }))
    // Worked out anew with every change of the list, so that the two fields of the registration
    // agree.
    registration.our_ns = ns_server.every(({ server }) => providerNameServers.includes(server))
    return { ns_server }
  },
})

export default [
  ...zone,
  ...ns,
  ...implement(PersonServiceHttpClient, registrantHandlers),
  ...implement(RegistrationServiceHttpClient, registrationHandlers),
  ...implement(RenewServiceHttpClient, renewHandlers),
  ...implement(TransferServiceHttpClient, transferHandlers),
]

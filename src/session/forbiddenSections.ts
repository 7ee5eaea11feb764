/** Which sections of the panel an account may not open, as one table. */
import type { CustomerModel } from './customerModel'

interface Rule {
  when: (customer: CustomerModel) => boolean
  /** The sections that it closes … */
  closes?: string
  /** … or the only ones that it leaves open. */
  leaves?: string
}

const rules: Rule[] = [
  { when: () => true, closes: 'subdomains' },
  { when: (customer) => customer.isServiceClosed('partnership'), closes: 'partners payout promo partnership' },
  { when: (customer) => customer.isDomainParking(), closes: 'server services mail crontab' },
  { when: (customer) => customer.isDedicatedServerWithAdmin(), closes: 'services' },
  { when: (customer) => customer.isServiceClosed('backup'), closes: 'backup' },
  { when: (customer) => customer.isCloudPlan(), closes: 'fm log backup cms crontab ftp info mysql server sites' },
  { when: (customer) => !customer.isHostingGroup() && !customer.isDedicatedServerWithAdmin(), closes: 'info' },
  { when: (customer) => !mayMoveToPaidPlan(customer), closes: 'switchtopaid' },
  { when: (customer) => customer.isServiceClosed('document'), closes: 'document' },
  { when: (customer) => customer.isServiceClosed('services'), closes: 'feedback services' },
  // In a group of accounts only the master account pays. The provider's developers may open these sections in any of them.
  {
    when: (customer) => !customer.isMasterLogin() && !customer.isDev(),
    closes: 'pay services document switchtopaid payout',
  },
  { when: (customer) => !customer.isRegistrationComplete(), leaves: 'main support' },
  { when: (customer) => customer.isMoving(), leaves: 'main support multiaccounts' },
  {
    when: (customer) => customer.isBlocked(),
    leaves:
      'main multiaccounts pay support feedback services document payout partnership promo partners vps cloud cloudservices domains dns new-year-2025',
  },
]

const mayMoveToPaidPlan = (customer: CustomerModel) =>
  customer.isFreeHosting() || customer.isDomainParking() || customer.isCloudPlan() || customer.comeback2021IsAvailable()

/** `section`: the first segment of a path, empty for the root. */
export function isSectionForbidden(section: string, customer: CustomerModel): boolean {
  if (section === 'login' || section === 'logout') return false
  return rules.some(({ when, closes, leaves }) => {
    const isNamed = (closes ?? leaves ?? '').split(' ').includes(section)
    return isNamed === (closes !== undefined) && when(customer)
  })
}

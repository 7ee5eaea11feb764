import { expect, test } from 'vitest'
import { createCustomerModel, type ReceivedCustomer } from './customerModel'

const sections =
  'main fm ftp sites mysql cms crontab backup mail log info domains dns cloud cloudservices server pay services document switchtopaid partnership feedback settings support multiaccounts'.split(
    ' ',
  )
const closed = (record: ReceivedCustomer) =>
  sections.filter((section) => createCustomerModel({ id: 1, ...record }).isRouteForbidden(section)).join(' ')

test.each<[string, ReceivedCustomer, string]>([
  ['ordinary hosting', { plan: { group: 'hosting' } }, 'switchtopaid'],
  ['free hosting', { plan: { group: 'free' } }, ''],
  ['a cloud plan', { plan: { group: 'cloud' } }, 'fm ftp sites mysql cms crontab backup log info server'],
  ['domain parking', { plan: { group: 'parking' } }, 'crontab mail info server services'],
  ['a dedicated server', { plan: { group: 'dedicated' } }, 'services switchtopaid'],
  ['one of a group whose money is another login’s', { isMasterLogin: false }, 'pay services document switchtopaid'],
  ['single services closed', { closedServices: ['backup', 'document'] }, 'backup document switchtopaid'],
  ['being made', { isRegistrationComplete: false }, sections.filter((s) => !/^(main|support)$/.test(s)).join(' ')],
  [
    'blocked',
    { blocked: 'money', plan: { group: 'free' } },
    'fm ftp sites mysql cms crontab backup mail log info server switchtopaid settings',
  ],
])('sections closed to an account: %s', (_, record, expected) => expect(closed(record)).toBe(expected))

test('the ways in and out are always open; the root only to accounts that work', () => {
  const moving = createCustomerModel({ id: 1, isMoving: true })
  expect(['login', 'logout', '', 'subdomains'].map(moving.isRouteForbidden)).toEqual([false, false, true, true])
  expect(createCustomerModel({ id: 1 }).isRouteForbidden('')).toBe(false)
})

test('no record: no facts; a record that says nothing closes nothing', async () => {
  const facts = (record?: ReceivedCustomer) => {
    const customer = createCustomerModel(record)
    return [customer.getId(), customer.getFio(), customer.getPlanSites(), customer.isVpsAvailable()]
  }
  expect(facts()).toEqual([0, '', 0, false])
  expect(facts({ id: 5 })).toEqual([5, '', Infinity, true])
  expect(await createCustomerModel({ id: 5 }).isEulaAccepted()).toBe(true)
  expect(createCustomerModel(undefined).isRouteForbidden('subdomains')).toBe(true)
})

test('bonus domains pay for one year, in their own zone or in the zones of their registry', () => {
  const customer = createCustomerModel({ id: 1, bonusDomains: { ru: 2, radix: 1, рф: 0 }, radixZones: ['site'] })
  expect(customer.getBonusDomainsAmount()).toBe(3)
  expect(['ru', 'site', 'рф', 'com'].map((zone) => customer.haveBonusInTld(zone))).toEqual([true, true, false, false])
  expect(customer.haveBonusInTld('ru', 2)).toBe(false)
})

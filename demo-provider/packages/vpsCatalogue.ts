/** What an order for a server is put together from: sizes, software, licences and keys. */
import {
  ConfiguratorServiceHttpClient,
  MarketplaceServiceHttpClient,
  SoftwareLicenseServiceHttpClient,
  SshKeyServiceHttpClient,
} from '@/service-definitions/vps.v1'
import { canAfford, removeFrom } from '../cloud/account'
import { findImage, needOf } from '../cloud/images'
import { announceServer, isDisabled } from '../cloud/serverJobs'
import { payMonth } from '../cloud/serverOrders'
import { findServer, fingerprintOf, serverOr404, servers, sshKeys } from '../cloud/servers'
import { findSnapshot } from '../cloud/snapshots'
import { findSoftware, licenses, marketplace } from '../cloud/software'
import { adjust, configuratorSettings, customConfiguration, hasConfigurator } from '../cloud/tariffs'
import { implement, implementOpenPath, refuse } from '../server/implement'
import { nextId, type World } from '../server/world'

/**
 * Number lets an id that came as text match the numeric ids of the list. An id that is no number
 * gives NaN, which equals nothing, so the result is undefined.
 */
const findLicense = (id: unknown) => licenses.find((license) => license.id === Number(id))
const findKey = (world: World, id: unknown) => sshKeys(world).find((key) => key.id === Number(id))
/**
 * A missing name counts as empty and fails. The trim serves the test alone: add and update store
 * the name as it was sent, spaces included.
 */
const isKeyName = (name = '') => /^[^<>]{1,64}$/.test(name.trim())

export default [
  ...implement(ConfiguratorServiceHttpClient, {
    getConfiguratorInfo: ({ region, configuration_group }) =>
      hasConfigurator(region, configuration_group)
        ? { is_available: true, settings: configuratorSettings() }
        : { is_available: false },
    // The steps depend on each other: the settings give the limits, adjust fits the wishes into
    // them, and the price is worked out from the fitted values, not from the wishes.
    getCalculation({ vps_id, software_id, snapshot_id, image_id, region, configuration_group }, world, { query }) {
      const server = findServer(world, vps_id)
      if (!hasConfigurator(region ?? server?.region, configuration_group)) return refuse('TEMPORARILY_UNAVAILABLE')
      // For an existing server just its disk size shapes the settings. A new order takes the first
      // need that is found: that of the software, then of the snapshot, then of the image.
      const settings = configuratorSettings(
        server
          ? { disk_size: server.configuration?.disk_size }
          : (findSoftware(software_id)?.requirements ??
              findSnapshot(world, snapshot_id)?.configuration ??
              needOf(findImage(world, image_id))),
      )
      // The wishes are read from the raw query, under dotted names such as params.memory. Number
      // turns null into 0 and text that is no number into NaN, so adjust has to cope with both.
      const wish = (key: string) => Number(query.get(`params.${key}`))
      const params = adjust(
        { cpu_count: wish('cpu_count'), memory: wish('memory'), disk_size: wish('disk_size') },
        settings,
      )
      const { price_hour, price_day, price_month } = customConfiguration(params)
      return { success: { params, settings, price_hour, price_day, price_month } }
    },
  }),

  ...implement(MarketplaceServiceHttpClient, {
    // A filter that was not sent lets everything pass. is_pinned arrives as text, so 'false'
    // filters nothing. An item without a display name drops out even when the search text is
    // empty.
    getSoftwareList: ({ category_name, display_name = '', is_pinned }) => ({
      software: marketplace.filter(
        (item) =>
          (!category_name || item.category?.some(({ sys_name }) => sys_name === category_name)) &&
          item.display_name?.toLowerCase().includes(display_name.toLowerCase()) &&
          (is_pinned !== 'true' || item.metadata?.is_pinned),
      ),
    }),
    getSoftwareInfo: ({ name, version }) => ({
      software: marketplace.find((item) => item.name === name && item.version === version),
    }),
  }),
  ...implementOpenPath('GET', '/files/software/{colour}/{letter}', ({ colour, letter }, _, call) => {
    // Both values go straight into the markup below, so they are tested together as one text:
    // 'ff8800 W' passes, 'FF8800 W' and 'ff8800 WP' do not.
    if (!/^[\da-f]{6} \w$/.test(`${colour} ${letter}`)) return call.fail(404)
    call.setHeader('content-type', 'image/svg+xml')
    return `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 32 32"><circle cx="16" cy="16" r="16" fill="#${colour}"/><text x="16" y="22" text-anchor="middle" font-family="sans-serif" font-size="17" font-weight="600" fill="#fff">${letter}</text></svg>`
  }),

  ...implement(SoftwareLicenseServiceHttpClient, {
    getLicenseInfo: ({ license_id }) => ({ license: findLicense(license_id) }),
    // Swaps one licence of the server for another. A server without software gets an empty list
    // here, so position is -1 and the call ends in INTERNAL_ERROR.
    changeLicensePlan({ vps_id, license_id, new_license_id }, world, call) {
      const server = serverOr404(world, vps_id, call)
      const held = server.software?.license ?? []
      const position = held.findIndex(({ id }) => id === license_id)
      const license = findLicense(new_license_id)
      if (isDisabled(world, server)) return refuse('SERVICE_DISABLED')
      if (!license || position < 0) return refuse('INTERNAL_ERROR')
      const { hourly, daily, monthly } = license.billing ?? {}
      // A monthly price wins; without one, a single day of the hourly or else the daily plan must
      // be covered. With 600 a month and 25 a day the balance needed is 600, with just the daily
      // plan it is 25.
      const needed_balance = monthly?.price_month ?? (hourly ?? daily)?.price_day
      if (!canAfford(world, needed_balance))
        return { error: { code: 'INSUFFICIENT_FUNDS', insufficient_funds_error: { needed_balance } } }
      payMonth(world, license)
      // held is the server's own array, so this write changes the server itself, and its other
      // licences keep their places. It has to come before the announcement, which tells of the new
      // state.
      held[position] = license
      announceServer(world, server)
      return { license }
    },
  }),

  ...implement(SshKeyServiceHttpClient, {
    getAll: (_, world) => ({ keys: sshKeys(world) }),
    add({ name, public_key }, world) {
      // Takes just the encoded part: 'ssh-rsa AAAAB3 me@home' gives 'AAAAB3'. The fingerprint is
      // made from that part, so the same key with another remark at its end is still found as a
      // duplicate.
      const body = /^(?:ssh|ecdsa)-\S+ +(AAAA[\w+/=]+)/.exec(public_key.trim())?.[1]
      if (!isKeyName(name)) return refuse('INVALID_NAME')
      if (!body) return refuse('INVALID_PUBLIC_KEY')
      const key = { id: nextId(), name, fingerprint: fingerprintOf(body) }
      if (sshKeys(world).some(({ fingerprint }) => fingerprint === key.fingerprint)) return refuse('KEY_EXISTS')
      sshKeys(world).push(key)
      return { key }
    },
    update({ id, name }, world, call) {
      // The code below uses the key without a further check, so it relies on call.fail ending the
      // call.
      const key = findKey(world, id) ?? call.fail(404)
      // The key is changed in place, so a server that holds this object shows the new name as
      // well.
      return isKeyName(name) ? { key: Object.assign(key, { name }) } : refuse('INVALID_NAME')
    },
    remove({ id }, world, call) {
      const key = findKey(world, id) ?? call.fail(404)
      // includes compares objects, not ids: servers have to hold the very objects of the key list,
      // as a copy would not count as in use.
      if (servers(world).some((server) => server.ssh_keys?.includes(key))) return refuse('KEY_IN_USE')
      removeFrom(sshKeys(world), key)
      return {}
    },
  }),
]

import * as account from '@/service-definitions/customerProtected.v1'
import { activity } from '../account/activity'
import { emergencySmsPrice } from '../account/billedServices'
import { charge, customer, money, ownerDetails } from '../account/customer'
import { implement } from '../server/implement'
import { groupOf } from '../account/linked'
import { sessionOf } from '../server/sessions'
import { worldOf, worldState, type World } from '../server/world'

// Who the customer is

function info(world: World): account.CustomerInfo {
  const own = customer(world)
  return {
    ...ownerDetails(world),
    is_organization: own.isOrganization,
    is_logged_in_as_master: own.isMasterLogin,
    hosting_info: {
      is_dedicated_server: own.plan.group.startsWith('dedicated'),
      is_free_hosting: own.plan.group === 'free',
    },
    full_name: own.fullName,
    email: own.contactEmail,
    phone: own.phone,
    postal_address: own.postalAddress,
    billing_email: own.billingEmail,
    bank_name: own.bankName,
    bik: own.bik,
  }
}

const planTypes: Partial<Record<string, string>> = {
  vip: 'vipHosting',
  bitrix: 'bitrixHosting',
  dedicatedNoAdmin: 'dedicatedWithoutAdmin',
  cloud: 'vps',
}

// Notices that the customer has answered

const ignored = worldState(() => new Map<string, unknown>())

// Addresses that the servers refuse

/** The hosting block can be lifted by the customer, the one of the mail server only by the support. */
const addressBlocks = worldState<account.BlockedIpService[]>(({ kind }) =>
  kind === 'trouble'
    ? [
        { service_type: 'HOSTING', is_blocked: true, is_unblock_allowed: true },
        { service_type: 'MAIL', is_blocked: true, is_unblock_allowed: false },
      ]
    : [{ service_type: 'HOSTING' }, { service_type: 'MAIL' }],
)

// Preferences

const uiSettings = worldState(() => new Map<string, string>())

export default [
  ...implement(account.InfoServiceHttpClient, {
    getInfo: (_, world) => info(world),
    getBalance(_, world) {
      const { balance, promised } = money(world)
      return { effective_balance: balance + promised, balance, promised_payment: promised }
    },
  }),

  ...implement(account.BillingGroupServiceHttpClient, {
    getBillingAccounts(_, world, call) {
      const master = sessionOf(call.token)?.signedInAs ?? world.login
      const members = groupOf(master).filter(({ login, isBilling }) => isBilling || login === master)
      return {
        billing_account: members.map(({ login }) => {
          const member = worldOf(login)!
          const { name, group } = customer(member).plan
          return {
            billing_master: worldOf(master)!.id,
            billing_master_login: master,
            current: login === world.login,
            cust_id: member.id,
            cust_login: login,
            plan_name: name,
            plan_type: planTypes[group] ?? group,
          }
        }),
      }
    },
  }),

  ...implement(account.NoticeServiceHttpClient, {
    getIgnoredNotices: (_, world) => ({ notice_key: [...ignored(world).keys()] }),
    setNoticeIgnoreStatus({ notice_key, ignored: isIgnored }, world) {
      const { userNotice, warnings } = customer(world)
      if (notice_key === 'infectedSites') warnings.virus = !isIgnored
      if (isIgnored) {
        ignored(world).set(notice_key, userNotice[notice_key])
        delete userNotice[notice_key]
      } else if (ignored(world).has(notice_key)) {
        userNotice[notice_key] = ignored(world).get(notice_key)
        ignored(world).delete(notice_key)
      }
      return {}
    },
  }),

  ...implement(account.NotificationServiceHttpClient, {
    addExtraEmail({ email }, world) {
      if (!/^[^\s@]+@[^\s@]+\.[^\s@]+$/.test(email)) return { error: { code: 'INVALID_EMAIL' } }
      ownerDetails(world).extra_email!.push(email)
      return { success: true }
    },
    removeExtraEmail({ email }, world) {
      ownerDetails(world).extra_email = ownerDetails(world).extra_email!.filter((known) => known !== email)
      return {}
    },
    updatePreferences(wanted, world) {
      Object.assign(ownerDetails(world).notification!, {
        sms: wanted.sms_enabled,
        sms_billing: wanted.billing_sms_enabled,
        sms_services: wanted.services_sms_enabled,
        sms_account: wanted.account_sms_enabled,
        email_marketing: wanted.marketing_enabled,
      })
      return { success: true }
    },
    setEmergencySms({ enabled }, world) {
      const { notification } = ownerDetails(world)
      if (notification!.emergency_sms === enabled)
        return { error: { code: enabled ? 'ALREADY_ENABLED' : 'ALREADY_DISABLED' } }
      if (enabled && !charge(world, emergencySmsPrice)) return { error: { code: 'INSUFFICIENT_FUNDS' } }
      notification!.emergency_sms = enabled
      return { success: true }
    },
    setBrowserSettings({ mode, sound = false }, world) {
      if (mode !== 'ASK' && mode !== 'DISABLED') return { error: { code: 'INVALID_MODE' } }
      customer(world).browserNotifySetting = { mode: mode === 'ASK' ? 'ask' : 'disabled', sound }
      return { success: { mode, sound } }
    },
  }),

  ...implement(account.ServerAccessServiceHttpClient, {
    getBlockedIpInfo: (_, world) => ({ service: addressBlocks(world) }),
    unblockIp({ service_type }, world) {
      const wanted = addressBlocks(world).filter((block) => service_type.includes(block.service_type!))
      if (!wanted.length || wanted.some((block) => !block.is_unblock_allowed))
        return { error: { code: 'CANNOT_UNBLOCK' } }
      for (const block of wanted) Object.assign(block, { is_blocked: false, is_unblock_allowed: false })
      return { success: true }
    },
  }),

  ...implement(account.UiSettingsServiceHttpClient, {
    listSettings: (_, world) => ({ setting: [...uiSettings(world)].map(([name, value]) => ({ name, value })) }),
    upsertSetting({ name, value }, world) {
      uiSettings(world).set(name, value)
      return { setting: { name, value } }
    },
    deleteSetting({ name }, world) {
      uiSettings(world).delete(name)
      return {}
    },
  }),

  ...implement(account.PanelActivityServiceHttpClient, {
    getActivityLogs: ({ page_key = [] }, world) => ({
      entry: activity(world).filter((entry) => [page_key].flat().includes(entry.page_key!)),
    }),
    getActivityPages: (_, world) => ({ page_key: [...new Set(activity(world).map((entry) => entry.page_key!))] }),
  }),
]

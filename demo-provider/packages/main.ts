/*
 * Answers the customer record request and the main panel's commands for sessions, the menu, SSH,
 * promised payments and phone confirmation. Handlers write straight to the customer and money
 * records of the world, so changes are seen by later requests and by other services reading the
 * same records.
 */
import { randomUUID } from 'node:crypto'
import { CustomerServiceHttpClient } from '@/service-definitions/main.legacy'
import { customer, customerRecord, money } from '../account/customer'
import { implement, implementPanel } from '../server/implement'
import { announce } from '../account/hosting'
import { menuOf } from '../account/menu'

export default [
  ...implement(CustomerServiceHttpClient, { getCustomer: (_, world) => customerRecord(world) }),

  ...implementPanel('main', {
    new_session(_, __, call) {
      const sessionId = randomUUID()
      // The panel wipes what it has stored whenever this cookie changes, so scripts must be able to read it.
      call.setCookie('ZorunCp', sessionId)
      return { sessionId }
    },
    get_menu: (_, world) => menuOf(customer(world).plan.group),
    toggle_ssh_request({ status }, world) {
      const own = customer(world)
      // Without a status the setting flips; with one, '1' turns SSH on and anything else turns it
      // off.
      own.isSshEnabled = status === undefined ? !own.isSshEnabled : status === '1'
      return { status: own.isSshEnabled ? 1 : 0 }
    },
    request_promised_pay({ sum_pay }, world) {
      const terms = customerRecord(world).promisedPay
      const sum = Number(sum_pay)
      // The range is tested inside a negation so that text which is not a number, becoming NaN, is
      // refused too. Both limits are inclusive.
      if (!terms || !(sum >= terms.min_pay && sum <= terms.max_pay)) return { error_code: 1, error: 'FORBIDDEN' }
      money(world).promised = sum
      return {}
    },
    verify_phone(_, world) {
      // While this flag is set, the login panel's send_pass_code refuses to send a code.
      customer(world).isPhoneVerificationNeeded = false
      return {}
    },
    init_term: (_, __, call) => ({ host: call.headers.host, token: randomUUID() }),
    promo_track: ({ promo_name }) => ({ success: Boolean(promo_name), error: promo_name ? undefined : { code: 1 } }),
    _regenerate_cache(_, world) {
      announce(world)
      return {}
    },
  }),
]

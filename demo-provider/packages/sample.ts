/*
 * Takes the price of an order from the world's balance, or refuses and leaves the balance as it
 * was.
 */
import { SampleServiceHttpClient } from '@/dev/order'
import { money } from '../account/customer'
import { implement } from '../server/implement'

export default implement(SampleServiceHttpClient, {
  order({ price }, world) {
    const sums = money(world)
    if (sums.balance < price) return { error: { code: 'INSUFFICIENT_FUNDS' } }
    sums.balance -= price
    return {}
  },
})

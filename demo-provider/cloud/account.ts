/** What all cloud products ask of the account. */
import { transliterate } from '@/uikit/text/transliterate'
import { blockReason, customer, money } from '../account/customer'
import { daysAgo } from '../server/dates'
import { worldState, type World } from '../server/world'

/** Whether the world starts with services. The answer stays when a new customer orders the first server. */
export const startsWithCloud = worldState((world) => customer(world).hasCreatedServer)

export const isBlocked = (world: World) => blockReason(world) !== undefined

/** A paid service needs the money for its first day. */
export const canAfford = (world: World, priceDay = 0) => money(world).balance + money(world).promised >= priceDay

export const kopecks = (roubles: number) => Math.round(roubles * 100) / 100
export const pricesOf = (month: number) => ({
  price_hour: Number((month / 720).toFixed(4)),
  price_day: kopecks(month / 30),
  price_month: kopecks(month),
})

export const now = () => daysAgo(0)

export const isValidName = (name = '') => /^[\p{L}\d][\p{L}\d _.-]{0,44}$/u.test(name)
export const isValidDescription = (description = '') => !/[<>]/.test(description)

/** Every new world names the same few hundred things. */
const latinNames = new Map<string, string>()
function latinName(name: string) {
  const known = latinNames.get(name)
  if (known !== undefined) return known
  const latin = transliterate(name.toLowerCase()).replace(/[^a-z\d]+/g, '-') || 'service'
  latinNames.set(name, latin)
  return latin
}

/** The address part of a name, apart from those of the others and from the panel's own pages. */
export function slugOf(name: string, others: { slug: string }[] = []) {
  const base = latinName(name)
  const taken = new Set(['list', 'create', ...others.map(({ slug }) => slug)])
  let slug = base
  for (let number = 2; taken.has(slug); number++) slug = `${base}-${number}`
  return slug
}

export const removeFrom = <Item>(list: Item[], item: Item) => {
  if (list.includes(item)) list.splice(list.indexOf(item), 1)
}

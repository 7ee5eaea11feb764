import { promisifyRequest } from 'idb-keyval'
import { useRoute, useRouter, type RouteLocationRaw } from 'vue-router'
import { useCustomerStore } from '@/session/customer'

interface Visit {
  customer_id: number
  path: string
}
/** How many pages are kept, for all customers of this browser together. */
const maxVisits = 100

const sectionOf = (address: string) => address.split(/[/?#]/)[1] ?? ''

let database: Promise<IDBDatabase> | undefined

async function openVisits(mode: IDBTransactionMode) {
  database ??= openDatabase()
  // If the database could not be opened, the next caller tries again.
  const opened = await database.catch((error) => {
    database = undefined
    throw error
  })
  return opened.transaction('items', mode).objectStore('items')
}

function openDatabase() {
  const opening = indexedDB.open('ZorunVisitedPaths', 1)
  opening.onupgradeneeded = () =>
    opening.result.createObjectStore('items', { autoIncrement: true }).createIndex('customer_id', 'customer_id')
  return promisifyRequest(opening)
}

/** The pages that a customer has seen, for the way back to the cloud or to the hosting part of the panel. */
export function useLastPaths() {
  const { customer } = useCustomerStore()

  async function pushItem(path: string) {
    const visit: Visit = { customer_id: customer.getId(), path }
    const visits = await openVisits('readwrite')
    const newest = (await promisifyRequest(visits.openCursor(null, 'prev')))?.value as Visit | undefined
    if (newest?.path === path && newest.customer_id === visit.customer_id) return
    const surplus = (await promisifyRequest(visits.count())) - maxVisits + 1
    if (surplus > 0) for (const key of await promisifyRequest(visits.getAllKeys(null, surplus))) visits.delete(key)
    await promisifyRequest(visits.add(visit))
  }

  /** The newest path in a part of the panel; of any part for another word. */
  async function getItem(part: 'cloud' | 'hosting' | (string & {})) {
    const byCustomer = (await openVisits('readonly')).index('customer_id')
    const visits = (await promisifyRequest(byCustomer.getAll(customer.getId()))) as Visit[]
    const fits = ({ path }: Visit) =>
      !['cloud', 'hosting'].includes(part) || (sectionOf(path) === 'cloud') === (part === 'cloud')
    return visits.reverse().find(fits)?.path
  }

  return { getItem, pushItem }
}

/** Back to the page before, if another section showed it; else out of this section. */
export function useGoBack() {
  const router = useRouter()
  const route = useRoute()
  return {
    goBack() {
      const previous = router.options.history.state.back as string | null
      if (previous && sectionOf(previous) !== sectionOf(route.path)) router.back()
      else void router.push({ path: '/main', query: route.query })
    },
  }
}

/** To a page above this one. Who has come from there finds its list as he has left it. */
export function useGoUp() {
  const router = useRouter()
  return (to: RouteLocationRaw) => {
    const previous = router.options.history.state.back as string | null
    if (previous && router.resolve(previous).path === router.resolve(to).path) router.back()
    else void router.push(to)
  }
}

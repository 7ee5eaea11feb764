import { computed } from 'vue'
import { useGlobalEvents } from '@/core/async/buses'
import { ifSoon } from '@/core/async/ifSoon'
import { useTabStore } from '@/core/storage/tabs'
import { freshReadOptions, spareOptions } from '@/core/transport/requestPresets'
import { defineTopicStore } from '@/session/topicStore'
import { useEmitter } from '@/shell/emitter'
import type { EntityChange } from '../products/cloudProduct'
import { onProjectChangeInOtherTab, tellTabsOfProjectChange } from '../projects/otherTabs'
import { useDisplayRank } from '../ranks/displayRank'
import { sidebarCategories } from './categories'
import { keyOfPin, loadPinKind, type Pin, type PinId, type PinKind } from './pinKinds'
import { readPins, readProjectNames, type Pins } from './readPins'

export type PinnedItem = Pin & { projectName: string }

/** What the customer has pinned, of every kind. Screens pin through `usePinning`. */
export const useCloudSidebarStore = defineTopicStore('cloudSidebar', (topic) => {
  const pins = topic.resource({
    empty: (): Pins => ({ kinds: [], items: [], projectNames: {} }),
    // The first load soon shows what has come. A reload holds back nothing, so a slow list gets its time.
    read: (options): Promise<Pins> => readPins({ ...options, ...(!pins.isLoaded && spareOptions()) }),
  })
  const sidebarCategoryMap = computed(sidebarCategories)
  /** The keys (`keyOfPin`) of items that are being pinned or unpinned. */
  const changing = topic.state(() => new Set<string>())

  const pinnedItems = computed(() => {
    const { kinds, items, projectNames } = pins.data
    const place = (item: Pin) => kinds.findIndex(({ type }) => type === item.type)
    return items
      .map((item): PinnedItem => ({
        ...item,
        displayName: item.type === 'CATEGORY' ? sidebarCategoryMap.value[item.id].title : item.displayName,
        projectName: projectNames[item.projectId] ?? '',
      }))
      .sort((a, b) => useDisplayRank().comparator(a.displayRank, b.displayRank) || place(a) - place(b))
  })

  /** The newest read of each item that is on its way; only that one may write. */
  const reads = new Map<string, Promise<void>>()
  topic.onReset(() => reads.clear())

  function put(pin: PinId, record?: Pin, names?: Pins['projectNames']) {
    reads.delete(keyOfPin(pin))
    pins.update(({ items, projectNames, ...rest }) => {
      const place = items.findIndex((item) => keyOfPin(item) === keyOfPin(pin))
      const [before, after] = place < 0 ? [items, []] : [items.slice(0, place), items.slice(place + 1)]
      const own = record?.isPinned ? [record] : []
      return { ...rest, items: [...before, ...own, ...after], projectNames: { ...projectNames, ...names } }
    })
  }

  async function read(kind: PinKind, id: string) {
    const record = await kind.find(id, freshReadOptions())
    if (record?.type === 'PROJECT') return { record, names: { [id]: record.displayName } }
    const lacksName = record?.isPinned && record.projectId && !(record.projectId in pins.data.projectNames)
    return { record, names: await readProjectNames(lacksName ? [record.projectId] : [], freshReadOptions()) }
  }

  function follow(kind: PinKind, { id, change }: EntityChange) {
    const pin = { type: kind.type, id }
    if (change === 'remove') return put(pin)
    const reading: Promise<void> = read(kind, id).then(
      ({ record, names }) => void (reads.get(keyOfPin(pin)) === reading && put(pin, record, names)),
      () => {},
    )
    reads.set(keyOfPin(pin), reading)
  }

  // No live event tells of categories.
  const tabs = useTabStore()
  const tellOtherTabs = () => tabs.syncEvent({ name: 'cloudSidebar.pins' })
  tabs.subscribe('cloudSidebar.pins', pins.refresh)
  onProjectChangeInOtherTab(pins.refresh)

  const bus = useGlobalEvents()
  bus.on((...[name, payload]) => {
    if (name.startsWith('cloud.project.')) tellTabsOfProjectChange()
    // A removed project's services have moved to another one. A first load that is under way may be older than the change.
    if (name === 'cloud.project.remove' || !pins.isLoaded) return void pins.refresh()
    for (const kind of pins.data.kinds)
      for (const change of ['create', 'update', 'remove'] as const)
        if (payload?.id && name === `${kind.busTopic}.${change}`) follow(kind, { id: payload.id, change })
  })
  useEmitter().on(async (event) => {
    // The first load tells which kinds there are, and its lists may be older than the event.
    if (pins.isLoading && pins.isFetching) await pins.load().catch(() => {})
    for (const kind of pins.data.kinds) {
      const change = kind.changeOf?.(event)
      if (change) follow(kind, change)
    }
  })

  /**
   * The `after_rank` of a new pin, and the `ui_pinned_after_rank` of an order, as far as it is known: nothing waits for it.
   * None while nothing is pinned; the back end then places the pin.
   */
  const rankForNewPin = () => pinnedItems.value.at(-1)?.displayRank

  /**
   * One after the other, so that each knows the rank that the one before it got, if that comes soon. What waits belongs to
   * its account.
   */
  const inTurn = topic.queue()

  function announce(kind: PinKind, id: string) {
    if (kind.busTopic) return bus.emit(`${kind.busTopic}.update`, { id })
    follow(kind, { id, change: 'update' })
    tellOtherTabs()
  }

  /** Announces the change on the in-app bus, and gives the kind. */
  async function setPinned(pin: PinId, isPinned: boolean) {
    const kind = await topic.unlessLeft(loadPinKind(pin.type))
    const afterRank = isPinned ? rankForNewPin() : undefined
    await topic.unlessLeft(kind.setPinned(pin.id, isPinned, afterRank)).catch((error: unknown) => {
      announce(kind, pin.id) // only the reply may have been lost
      throw error
    })
    if (!isPinned) put(pin)
    announce(kind, pin.id)
    await topic.unlessLeft(ifSoon(Promise.resolve(reads.get(keyOfPin(pin)))))
    return kind
  }

  /** The newest rank of a neighbour. One that can't be read is left open, as at the end of the list. */
  async function rankOf(pin?: PinId) {
    const record = pin && loadPinKind(pin.type).then((kind) => kind.find(pin.id, freshReadOptions()))
    return (await record?.catch(() => undefined))?.displayRank ?? ''
  }

  const stored = (pin: PinId) => pins.data.items.find((item) => keyOfPin(item) === keyOfPin(pin))

  async function saveRank(pin: PinId, after_rank: string, before_rank: string) {
    const kind = await topic.unlessLeft(loadPinKind(pin.type))
    const displayRank = await topic.unlessLeft(kind.updateRank(pin.id, { list_id: 'pin', after_rank, before_rank }))
    const record = stored(pin)
    if (record) put(pin, { ...record, displayRank })
    return displayRank
  }

  /** `below`: all that now follow it. No rank sorts before an item without one, so such items get theirs too. */
  async function move(pin: PinId, above: PinId | undefined, below: PinId[]) {
    const next = below.find((item) => useDisplayRank().comparator(stored(item)?.displayRank) > 0)
    const unranked = (next ? below.slice(0, below.indexOf(next)) : below).filter(stored)
    const [first, last] = await topic.unlessLeft(Promise.all([rankOf(above), rankOf(next)]))
    let after = first
    for (const item of [pin, ...unranked]) after = await saveRank(item, after, last)
  }

  return {
    pins,
    pinnedItems,
    sidebarCategoryMap,
    changing,
    rankForNewPin,
    setPinned: (pin: PinId, isPinned: boolean) => inTurn(() => setPinned(pin, isPinned)),
    move: (...drop: Parameters<typeof move>) => inTurn(() => move(...drop)),
  }
})

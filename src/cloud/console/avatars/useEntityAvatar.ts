import { nextTick, watch } from 'vue'
import { allBuilt } from '@/uikit/browser/turns'
import { GlobalErrorHandler } from '@/core/errors/errorHandler'
import { allOf, anyOf, equals } from '@/core/listLanguage'
import { createServiceClient } from '@/core/transport/clients'
import { EntityAvatarServiceHttpClient, type Entity, type EntityType } from '@/service-definitions/uploadProtected.v1'
import { defineTopicStore } from '@/session/topicStore'

/** The filter travels in the address, which servers cut at some 8 kB. */
const mostPerRequest = 50

const keyOf = ({ type, id }: Partial<Entity>) => `${type}:${id}`
const filterOf = ({ type, id }: Entity) => allOf(equals('entity_type', type), equals('entity_id', id))

/** The pictures of projects and services, for all screens. An empty address means that there is none. */
export const useEntityAvatar = defineTopicStore('cloud-entity-avatar-overrides', (topic) => {
  const service = createServiceClient(EntityAvatarServiceHttpClient)
  const addresses = topic.state<Record<string, string>>(() => ({}))
  /** The entities whose address is being read. `setAvatar` takes its entity out: that reply holds the old picture. */
  const awaited = new Set<string>()
  const wanted = new Map<string, Entity>()
  topic.onReset(() => [awaited, wanted].forEach((entities) => entities.clear()))

  const getAvatarOverride = (type: EntityType, id?: string): string | undefined =>
    id ? addresses.value[keyOf({ type, id })] : undefined

  function setAvatar(type: EntityType, id: string, address: string) {
    const key = keyOf({ type, id })
    awaited.delete(key)
    addresses.value = { ...addresses.value, [key]: address }
  }

  async function read(entities: Entity[]) {
    const { avatars = [] } = await service.getAvatarList({ filter: anyOf(...entities.map(filterOf)) })
    return avatars
  }

  /** Asks without noting the answer. */
  async function loadAvatar(type: EntityType, id: string) {
    return (await read([{ type, id }])).find(({ entity }) => entity?.id === id)?.avatar?.url ?? ''
  }

  async function loadPart(entities: Entity[]) {
    const keys = entities.map(keyOf)
    keys.forEach((key) => awaited.add(key))
    try {
      const found = new Map((await read(entities)).map(({ entity = {}, avatar }) => [keyOf(entity), avatar?.url]))
      const loaded = keys.filter((key) => awaited.has(key)).map((key) => [key, found.get(key) ?? ''])
      addresses.value = { ...addresses.value, ...Object.fromEntries(loaded) }
    } finally {
      keys.forEach((key) => awaited.delete(key))
    }
  }

  async function loadAvatars(entities: Entity[]) {
    const left = entities.filter(({ id }) => id)
    const parts = []
    while (left.length) parts.push(loadPart(left.splice(0, mostPerRequest)))
    await Promise.all(parts)
  }

  /** All pictures that come onto the page together are asked for together. One that fails stays unknown. */
  async function requestAvatar(entity: Entity) {
    wanted.set(keyOf(entity), entity)
    await nextTick()
    await allBuilt() // a list comes row by row
    const unknown = [...wanted].filter(([key]) => !(key in addresses.value) && !awaited.has(key))
    wanted.clear()
    await loadAvatars(unknown.map(([, entity]) => entity)).catch(GlobalErrorHandler.handleIfThrowable)
  }

  return { getAvatarOverride, setAvatar, loadAvatar, loadAvatars, requestAvatar }
})

/** The address of an entity's picture, which is loaded where it isn't known. */
export function useAvatarAddress(entity: () => Entity | undefined) {
  const avatars = useEntityAvatar()
  watch(entity, (shown) => shown?.id && avatars.requestAvatar(shown), { immediate: true })
  return () => {
    const shown = entity()
    return shown && avatars.getAvatarOverride(shown.type, shown.id)
  }
}

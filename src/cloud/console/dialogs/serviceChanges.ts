import { useGlobalEvents } from '@/core/async/buses'
import { RefusalError } from '@/core/errors/refusals'
import type { Service } from '@/service-definitions/cloud.v1'
import { defineTopicStore } from '@/session/topicStore'
import { readCloudService } from './cloudServices'

/** Sends the changes of a service's own settings and announces them on the bus, also after a failure: only the reply may have been lost. */
export const useServiceChanges = defineTopicStore('cloud-service-changes', (topic) => {
  const inTurn = topic.queue()

  /** `send` throws what is refused. */
  const change = <Result>(id: string, send: () => Promise<Result>) =>
    topic.unlessLeft(send()).finally(() => useGlobalEvents().emit('cloud.service.update', { id }))

  /** For settings that are sent whole: `save` gets the newest record, read just before. One runs at a time. */
  const edit = <Result>(id: string, save: (newest: Service) => Promise<Result>) =>
    inTurn(async () => {
      const newest = await topic.unlessLeft(readCloudService(id))
      if (!newest) throw new RefusalError()
      return change(id, () => save(newest))
    })

  return { change, edit }
})

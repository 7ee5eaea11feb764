import { useGlobalEvents } from '@/core/async/buses'
import { isUnanswered } from '@/core/errors/lostReply'
import { RefusalError } from '@/core/errors/refusals'
import type { Service } from '@/service-definitions/cloud.v1'
import { defineTopicStore } from '@/session/topicStore'
import { readCloudService } from './cloudServices'

/** Sends the changes of a service's own settings and announces them on the bus, also where the reply was lost. */
export const useServiceChanges = defineTopicStore('cloud-service-changes', (topic) => {
  const inTurn = topic.queue()

  /** `send` throws what is refused. */
  async function change<Result>(id: string, send: () => Promise<Result>) {
    const announce = () => useGlobalEvents().emit('cloud.service.update', { id })
    const result = await topic.unlessLeft(send()).catch((error: unknown) => {
      if (isUnanswered(error)) announce()
      throw error
    })
    announce()
    return result
  }

  /** For settings that are sent whole: `save` gets the newest record, read just before. One runs at a time. */
  const edit = <Result>(id: string, save: (newest: Service) => Promise<Result>) =>
    inTurn(async () => {
      const newest = await topic.unlessLeft(readCloudService(id))
      if (!newest) throw new RefusalError()
      return change(id, () => save(newest))
    })

  return { change, edit }
})

import { createPolling } from '@/core/async/polling'
import { GlobalErrorHandler } from '@/core/errors/errorHandler'
import { createServiceClient } from '@/core/transport/clients'
import {
  PlaygroundHistoryServiceHttpClient,
  type HistoryError,
  type PlaygroundResponse,
} from '@/service-definitions/llmManagerProtected.v1'
import { findAnswer, isPending, mergeMessages, toChatMessage, type ChatThread } from './chats'
import type { PlaygroundPage } from './playgroundPage'

const POLL_BASE_DELAY_MS = 500
const POLL_MAX_DELAY_MS = 10_000

/** Follows answers of one chat through the history until they are final. */
export function createResponseTracking(page: PlaygroundPage, onFinished: () => void) {
  const service = createServiceClient(PlaygroundHistoryServiceHttpClient)
  const activeIds = new Set<string>()
  let chat: ChatThread
  let unavailableStreak = 0

  function applyResponse(id: string, { data, error }: { data?: PlaygroundResponse; error?: HistoryError }) {
    const answer = findAnswer(chat, id)
    if (answer?.isStopped) return void activeIds.delete(id)
    const wasPending = !!answer && isPending(answer)
    if (error?.code === 'NOT_FOUND') {
      if (!chat.persisted && wasPending && Date.now() < (answer.recoveryUntil ?? 0)) return
      activeIds.delete(id)
      if (answer && answer.status !== 'complete') answer.status = 'error'
    } else if (data) {
      chat.persisted = true
      mergeMessages(chat, [toChatMessage({ ...data, message_id: id })])
      if (data.state === 'STREAMING') return
      activeIds.delete(id)
      if (wasPending) onFinished()
    }
  }

  const pollResponses = createPolling({
    ask(options) {
      const ask = async (id: string) => ({
        id,
        reply: await service
          .getPlaygroundResponse({ chat_id: chat.id, message_id: id }, options)
          .catch((error: unknown) => {
            GlobalErrorHandler.ignoreUnlessThrowable(error)
            return { error: { code: 'UNAVAILABLE' as const } }
          }),
      })
      return page.owned(Promise.all([...activeIds].map(ask)))
    },
    apply(replies) {
      unavailableStreak = replies.some(({ reply }) => reply.error?.code === 'UNAVAILABLE') ? unavailableStreak + 1 : 0
      replies.forEach(({ id, reply }) => applyResponse(id, reply))
    },
    until: () => !activeIds.size,
    interval: () => Math.min(POLL_MAX_DELAY_MS, POLL_BASE_DELAY_MS * 2 ** unavailableStreak),
  })

  return {
    /** Adds to those that are followed, and asks at once. The answer that is streaming is followed when its stream ends. */
    follow(followed: ChatThread, ids: string[]) {
      if (page.hidden) return
      chat = followed
      ids.filter((id) => id !== page.streamingMessageId).forEach((id) => activeIds.add(id))
      if (activeIds.size) void pollResponses.start()
    },
    stopPolling() {
      pollResponses.stop()
      activeIds.clear()
    },
  }
}

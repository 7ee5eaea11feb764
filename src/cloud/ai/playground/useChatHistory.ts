import { reactive } from 'vue'
import { GlobalErrorHandler } from '@/core/errors/errorHandler'
import { accept, isRefusal, unlessRefused } from '@/core/errors/refusals'
import { t } from '@/core/text/i18n'
import { createServiceClient } from '@/core/transport/clients'
import {
  PlaygroundHistoryServiceHttpClient,
  PlaygroundMessageRole,
  type PlaygroundMessagesPage,
} from '@/service-definitions/llmManagerProtected.v1'
import { gatewayRefusal } from '../gateway'
import { isPending, keyOf, mergeMessages, toChatMessage, type ChatMessage, type ChatThread } from './chats'
import type { PlaygroundPage } from './playgroundPage'
import { createResponseTracking } from './responseTracking'

export const HISTORY_PAGE_SIZE = 50
const RECOVERY_WINDOW_MS = 10_000

export type ChatHistory = ReturnType<typeof useChatHistory>

/** One opening of a chat. What is answered for an earlier one is dropped. */
interface Opening {
  chat: ChatThread
  messagesCursor: string
  /** Of the oldest message of the pages read so far. */
  oldestKey: string
  /** The next older page, asked for ahead of time; nothing if that has failed. */
  prefetched?: Promise<PlaygroundMessagesPage | void>
}

/** The stored messages of the chat that is open, page by page. `onAnswered`: a followed answer has become final. */
export function useChatHistory(page: PlaygroundPage, onAnswered: () => void) {
  const service = createServiceClient(PlaygroundHistoryServiceHttpClient)
  const tracking = createResponseTracking(page, onAnswered)
  const idle = { historyLoading: false, historyFailed: false, loadingOlder: false, hasMoreMessages: false }
  const state = reactive({ ...idle })
  let opening: Opening | undefined

  function fetchMessagesPage({ chat, messagesCursor: cursor }: Opening) {
    const query = { chat_id: chat.id, cursor, limit: HISTORY_PAGE_SIZE }
    return accept(page.owned(service.listPlaygroundMessages(query, { share: false })), 'data', gatewayRefusal)
  }

  function merge(chat: ChatThread, stored: PlaygroundMessagesPage, before?: string) {
    const messages = (stored.messages ?? []).map(toChatMessage).reverse()
    mergeMessages(chat, messages, { before, streamingMessageId: page.streamingMessageId })
    return messages
  }

  function takePage(own: Opening, stored: PlaygroundMessagesPage, before?: string) {
    const messages = merge(own.chat, stored, before)
    if (messages.length) own.oldestKey = keyOf(messages[0])
    own.messagesCursor = stored.next_cursor ?? ''
    state.hasMoreMessages = !!stored.has_more
    own.prefetched = stored.has_more ? fetchMessagesPage(own).catch(GlobalErrorHandler.handleIfThrowable) : undefined
    return messages
  }

  /** Includes answers that the history doesn't know: a request that never arrived would stay pending for ever. */
  function followAnswers(chat: ChatThread, activeIds: string[] = []) {
    const pendingIds = chat.messages.filter(isPending).map(({ id }) => id)
    tracking.follow(chat, [...activeIds, ...pendingIds])
  }

  function resetHistory() {
    opening = undefined
    tracking.stopPolling()
    Object.assign(state, idle)
  }

  async function openChatHistory(chat: ChatThread) {
    resetHistory()
    const own: Opening = (opening = { chat, messagesCursor: '', oldestKey: '' })
    if (!chat.persisted && !chat.messages.length) return
    state.historyLoading = true
    try {
      const stored = await fetchMessagesPage(own)
      if (opening !== own) return
      takePage(own, stored)
      Object.assign(chat, { messagesLoaded: true, persisted: true })
      followAnswers(chat, stored.active_response_ids)
    } catch (error) {
      GlobalErrorHandler.handleIfThrowable(error)
      if (opening !== own) return
      state.historyFailed = chat.persisted || !isRefusal(error, 'NOT_FOUND')
      if (state.historyFailed) return
      for (const answer of chat.messages.filter(isPending)) answer.recoveryUntil ??= Date.now() + RECOVERY_WINDOW_MS
      followAnswers(chat)
    } finally {
      if (opening === own) state.historyLoading = false
    }
  }

  /** What another tab or device has asked meanwhile belongs to the next question's context. */
  async function catchUp() {
    const own = opening
    if (!own?.chat.persisted || state.historyLoading || state.historyFailed) return
    const reading = fetchMessagesPage({ ...own, messagesCursor: '' })
    const newest = await reading.catch(GlobalErrorHandler.handleIfThrowable)
    if (!newest || opening !== own) return
    merge(own.chat, newest)
    followAnswers(own.chat, newest.active_response_ids)
  }

  async function loadOlderMessages() {
    const own = opening
    if (!own || state.loadingOlder) return
    const count = own.chat.messages.length
    state.loadingOlder = true
    try {
      // A chat that was opened before holds some of the pages already: read on to one that adds something.
      while (state.hasMoreMessages && own.chat.messages.length === count) {
        const stored = (await own.prefetched) ?? (await fetchMessagesPage(own))
        const cursor = own.messagesCursor
        if (opening !== own || !takePage(own, stored, own.oldestKey).length || own.messagesCursor === cursor) return
      }
    } catch (error) {
      if (opening === own) page.reportError(error, own.chat)
    } finally {
      if (opening === own) state.loadingOlder = false
    }
  }

  async function loadMessageJson(chat: ChatThread, message: ChatMessage) {
    if (message.jsonLoading || message.jsonLoaded) return
    Object.assign(message, { jsonLoading: true, jsonError: undefined })
    const role =
      message.role === 'user'
        ? PlaygroundMessageRole.PLAYGROUND_MESSAGE_ROLE_USER
        : PlaygroundMessageRole.PLAYGROUND_MESSAGE_ROLE_ASSISTANT
    try {
      const request = service.getPlaygroundMessageJson({ chat_id: chat.id, message_id: message.id, role })
      const { raw_json = '' } = await unlessRefused(page.owned(request), gatewayRefusal)
      Object.assign(message, { json: raw_json, jsonLoaded: true })
    } catch (error) {
      GlobalErrorHandler.handleIfThrowable(error)
      message.jsonError = t('Не удалось загрузить данные')
    } finally {
      message.jsonLoading = false
    }
  }

  return {
    state,
    openChatHistory,
    catchUp,
    resetHistory,
    loadOlderMessages,
    loadMessageJson,
    stopPolling: tracking.stopPolling,
    /** After its stream, however that has ended: the gateway may know more of the answer. */
    followAnswer: (chat: ChatThread, id: string) => void (opening?.chat.id === chat.id && tracking.follow(chat, [id])),
  }
}

import { computed, reactive } from 'vue'
import { GlobalErrorHandler } from '@/core/errors/errorHandler'
import { accept, ifRefused } from '@/core/errors/refusals'
import { createServiceClient } from '@/core/transport/clients'
import { PlaygroundHistoryServiceHttpClient } from '@/service-definitions/llmManagerProtected.v1'
import { gatewayRefusal } from '../gateway'
import { isPending, mergeListedChat, newChat, type ChatThread } from './chats'
import type { PlaygroundPage } from './playgroundPage'
import { HISTORY_PAGE_SIZE, type ChatHistory } from './useChatHistory'

/** The chats, and which of them is open. Those made here stand first; none ever changes its place. */
export function useChatList(page: PlaygroundPage, history: ChatHistory) {
  const service = createServiceClient(PlaygroundHistoryServiceHttpClient)
  const draft = newChat()
  const state = reactive({
    chats: [draft],
    activeChatId: draft.id,
    pageLoading: false,
    listFailed: false,
    hasMoreChats: false,
    loadingMoreChats: false,
  })
  const activeChat = computed(() => state.chats.find(({ id }) => id === state.activeChatId))
  const deletedIds = new Set<string | undefined>()
  let chatsCursor = ''
  /** The customer has chosen the open chat: the history's newest does not take its place. */
  let keepActive = false

  function selectChat({ id }: ChatThread) {
    keepActive = true
    if (id === state.activeChatId) return
    state.activeChatId = id
    if (!state.pageLoading) void history.openChatHistory(activeChat.value!)
  }

  /** One empty chat is enough. */
  function createChat() {
    const findEmpty = () => state.chats.find((chat) => chat.messagesLoaded && !chat.messages.length)
    if (!findEmpty()) state.chats.unshift(newChat())
    const empty = findEmpty()!
    selectChat(empty)
    return empty
  }

  async function loadChatsPage(cursor: string) {
    const request = service.listPlaygroundChats({ cursor, limit: HISTORY_PAGE_SIZE })
    const data = await accept(page.owned(request), 'data', gatewayRefusal)
    for (const listed of data.chats ?? []) if (!deletedIds.has(listed.chat_id)) mergeListedChat(state.chats, listed)
    chatsCursor = data.next_cursor ?? ''
    state.hasMoreChats = !!data.has_more
  }

  /** Reads the list from its start, then the open chat. An empty chat that nobody has touched gives way to the newest. */
  async function loadHistory() {
    if (state.pageLoading) return
    Object.assign(state, { pageLoading: true, listFailed: false })
    try {
      await loadChatsPage('')
      const [open, newest] = [activeChat.value, state.chats.find(({ persisted }) => persisted)]
      if (newest && !keepActive && !open?.persisted && !open?.prompt && !open?.messages.length) {
        state.chats = state.chats.filter((chat) => chat !== open)
        state.activeChatId = newest.id
      }
      if (!activeChat.value) createChat()
    } catch (error) {
      GlobalErrorHandler.handleIfThrowable(error)
      state.listFailed = true
    }
    state.pageLoading = false
    if (activeChat.value && !page.destroyed) await history.openChatHistory(activeChat.value)
  }

  async function loadMoreChats() {
    if (state.loadingMoreChats) return
    state.loadingMoreChats = true
    await loadChatsPage(chatsCursor).catch((error: unknown) => page.reportError(error, activeChat.value))
    state.loadingMoreChats = false
  }

  async function deleteChat(chat: ChatThread) {
    if (chat.messages.some(isPending)) return
    // An answer that was stopped before its first word is stored all the same.
    if (chat.persisted || chat.messages.length) {
      const deleted = accept(service.deletePlaygroundChat({ chat_id: chat.id }), 'success', gatewayRefusal)
      await page.owned(deleted).catch(ifRefused('NOT_FOUND'))
    }
    deletedIds.add(chat.id)
    const place = state.chats.findIndex(({ id }) => id === chat.id)
    if (place < 0) return
    state.chats.splice(place, 1)
    if (!state.chats.length) createChat()
    else if (chat.id === state.activeChatId) selectChat(state.chats[place] ?? state.chats[place - 1])
  }

  /** For when another customer has signed in. */
  function forgetChats() {
    history.resetHistory()
    Object.assign(state, { chats: [], activeChatId: '', hasMoreChats: false, listFailed: true })
  }

  return { state, activeChat, selectChat, createChat, loadHistory, loadMoreChats, deleteChat, forgetChats }
}

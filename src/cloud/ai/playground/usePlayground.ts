import { computed, onActivated, onBeforeUnmount, onDeactivated, onScopeDispose, reactive, toRefs, watch } from 'vue'
import { onReturn } from '@/core/async/onReturn'
import { t } from '@/core/text/i18n'
import type { AiModel } from '@/service-definitions/llmManagerPublic.v1'
import { useCustomerStore } from '@/session/customer'
import { gatewayRefusal, generalFailureText, noMoneyText } from '../gateway'
import { isPending } from './chats'
import { createPlaygroundPage } from './playgroundPage'
import { useChatHistory } from './useChatHistory'
import { useChatList } from './useChatList'
import { usePlaygroundBalance } from './usePlaygroundBalance'
import { usePromptSending } from './usePromptSending'

export type Playground = ReturnType<typeof usePlayground>

/** The whole state of the playground. It lives with its page, in memory only, and rests while that is hidden. */
export function usePlayground(chatModels: () => AiModel[], pageError: () => string | undefined) {
  const customerStore = useCustomerStore()
  const customerId = () => customerStore.customer?.getId()
  const owner = customerId()
  const page = createPlaygroundPage(() => customerId() === owner)

  const balance = usePlaygroundBalance(page)
  const history = useChatHistory(page, balance.refresh)
  const { state: list, activeChat, loadHistory, forgetChats, ...chatActions } = useChatList(page, history)
  const { starting, send, abort } = usePromptSending(page)

  watch(
    [activeChat, () => activeChat.value?.settings, chatModels],
    ([chat]) => chat && (chat.settings.modelId ??= chatModels().find(({ active }) => active)?.id),
    { immediate: true },
  )

  const historyLoading = computed(() => list.pageLoading || history.state.historyLoading)
  const historyFailed = computed(() => list.listFailed || history.state.historyFailed)
  const balanceFailed = computed(() => balance.hasFailed || balance.isOutdated)
  const hasMoney = computed(() => balance.data.availableBalance > 0)

  const canSend = computed(() => {
    const chat = activeChat.value
    if (!chat || starting.value || balance.isFetching || chat.messages.some(isPending)) return false
    // What was said before goes along with the question: a new chat has nothing to wait for.
    const hasContext = !chat.persisted || !(historyLoading.value || history.state.historyFailed)
    return hasContext && hasMoney.value && !chat.settings.isInvalid
  })

  const errorMessage = computed(() => {
    const told = activeChat.value?.errorMessage ?? pageError()
    if (told) return told
    if (historyFailed.value) return t('Не удалось загрузить данные')
    if (balanceFailed.value) return generalFailureText()
    return balance.isLoaded && !hasMoney.value ? noMoneyText() : undefined
  })

  async function submitPrompt() {
    const chat = activeChat.value
    if (!canSend.value || !chat?.prompt.trim()) return
    const model = chatModels().find(({ id }) => id === chat.settings.modelId)
    if (!model?.active || !model.api_name) {
      const code = model ? 'MODEL_NOT_ACTIVE' : 'MODEL_NOT_FOUND'
      return page.reportError(gatewayRefusal({ code }), chat)
    }
    const answer = await send(chat, model)
    if (answer) history.followAnswer(chat, answer.id)
    const cost = answer?.costRubles ?? 0
    balance.update((known) => ({ ...known, availableBalance: Math.max(0, known.availableBalance - cost) }))
    await balance.refresh()
  }

  /** The open chat's answer is awaited no longer, and the next question can be asked. */
  function stop() {
    const pending = activeChat.value?.messages.filter(isPending) ?? []
    if (pending.some(({ id }) => id === page.streamingMessageId)) abort()
    const errorMessage = t('Вы остановили ответ. Целиком он может появиться в истории чата.')
    for (const answer of pending) Object.assign(answer, { status: 'error', isStopped: true, errorMessage })
  }

  function retry() {
    if (balanceFailed.value) void balance.refresh()
    if (historyFailed.value) void loadHistory()
  }

  function show() {
    page.hidden = false
    if (historyFailed.value) void loadHistory()
    else if (!list.pageLoading && activeChat.value) void history.openChatHistory(activeChat.value)
  }
  function hide() {
    page.hidden = true
    history.stopPolling()
    abort()
  }
  void loadHistory()
  onActivated(() => page.hidden && show())
  onDeactivated(hide)
  onScopeDispose(onReturn(() => page.hidden || history.catchUp()))
  onBeforeUnmount(() => {
    page.destroyed = true
    hide()
  })
  watch(customerId, () => {
    abort()
    forgetChats()
  })

  return reactive({
    ...toRefs(list),
    ...toRefs(history.state),
    ...chatActions,
    activeChat,
    balance,
    historyLoading,
    canSend,
    stop,
    canRetry: computed(() => historyFailed.value || balanceFailed.value),
    errorMessage,
    submitPrompt,
    retry,
    loadOlderMessages: history.loadOlderMessages,
    loadMessageJson: history.loadMessageJson,
  })
}

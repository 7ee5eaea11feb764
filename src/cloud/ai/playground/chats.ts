/** Chats and messages as the playground holds them. They are changed in place: a streamed answer writes into its record. */
import { generateUuid } from '@/core/uuid'
import {
  PlaygroundMessageRole,
  type PlaygroundChat,
  type PlaygroundChatSettings,
  type PlaygroundMessage,
  type PlaygroundResponse,
} from '@/service-definitions/llmManagerProtected.v1'
import { toAmount } from '../gateway'

const CONTEXT_EXCHANGES = 10

export interface ChatThreadSettings {
  modelId?: string
  systemPrompt: string
  parameters: Record<string, number | string>
  /** The settings were left with a value that the model does not take. */
  isInvalid?: boolean
}

export interface ChatThread {
  id: string
  title: string
  /** Typed and not yet sent. */
  prompt: string
  settings: ChatThreadSettings
  /** Oldest first. */
  messages: ChatMessage[]
  messagesLoaded: boolean
  /** The gateway's history is known to hold it. */
  persisted: boolean
  updatedAt: string
  errorMessage?: string
}

export interface ChatMessage {
  /** A question and its answer share it. */
  id: string
  role: 'user' | 'assistant'
  content: string
  modelName: string
  json: string
  status: 'pending' | 'complete' | 'error'
  inputTokens: number
  outputTokens: number
  totalTokens: number
  costRubles?: number
  durationMilliseconds: number
  errorMessage?: string
  warningMessage?: string
  /** The customer has stopped waiting for the answer. */
  isStopped?: boolean
  jsonLoading?: boolean
  jsonLoaded?: boolean
  jsonError?: string
  /** Until then the answer is awaited although the history knows nothing of its chat. */
  recoveryUntil?: number
}

export const keyOf = ({ role, id }: ChatMessage) => `${role}:${id}`
export const isPending = ({ status }: ChatMessage) => status === 'pending'
export const findAnswer = (chat: ChatThread, id: string) =>
  chat.messages.find((message) => message.id === id && message.role === 'assistant')

/** Puts the question back into the prompt, before what has been typed there meanwhile. */
export function returnToPrompt(chat: ChatThread, question = '') {
  chat.prompt = [question, chat.prompt].filter(Boolean).join('\n')
}

export const newChat = (modelId?: string): ChatThread => ({
  id: generateUuid(),
  title: '',
  prompt: '',
  settings: { modelId, systemPrompt: '', parameters: {} },
  messages: [],
  messagesLoaded: true,
  persisted: false,
  updatedAt: '',
})

export const newMessage = (id: string, role: ChatMessage['role'], content: string, modelName: string): ChatMessage => ({
  id,
  role,
  content,
  modelName,
  json: '',
  status: role === 'user' ? 'complete' : 'pending',
  inputTokens: 0,
  outputTokens: 0,
  totalTokens: 0,
  durationMilliseconds: 0,
})

/** One model's parameters mean nothing to another. */
export function chooseModel({ settings }: ChatThread, modelId: string | undefined) {
  if (settings.modelId !== modelId) Object.assign(settings, { modelId, parameters: {}, isInvalid: false })
}

function toSettings({
  model_id: id,
  system_prompt = '',
  parameters = {},
}: PlaygroundChatSettings = {}): ChatThreadSettings {
  const isUsable = typeof id === 'number' ? Number.isSafeInteger(id) && id > 0 : Boolean(id)
  return {
    modelId: isUsable ? String(id) : undefined,
    systemPrompt: system_prompt,
    parameters: Object.fromEntries(
      // What came with neither is 0, or an empty text: `completeValues` knows which.
      Object.entries(parameters).map(([name, value]) => [name, value.string_value ?? Number(value.number_value ?? 0)]),
    ),
  }
}

/** A chat that is known already takes the listed title and settings only when they are newer. */
export function mergeListedChat(
  chats: ChatThread[],
  { chat_id: id, title = '', updated_at = '', settings }: PlaygroundChat,
) {
  if (!id) return
  const stored = { title, updatedAt: updated_at, settings: toSettings(settings), persisted: true }
  const known = chats.find((chat) => chat.id === id)
  if (!known) chats.push({ id, prompt: '', messages: [], messagesLoaded: false, ...stored })
  else if (updated_at > known.updatedAt) Object.assign(known, stored)
}

export function toChatMessage(stored: PlaygroundMessage & PlaygroundResponse): ChatMessage {
  const unfinished = stored.state === 'STREAMING' ? 'pending' : 'error'
  return {
    id: stored.message_id ?? '',
    role: stored.role === PlaygroundMessageRole.PLAYGROUND_MESSAGE_ROLE_USER ? 'user' : 'assistant',
    content: stored.content ?? '',
    modelName: stored.model_name ?? '',
    json: stored.response_json ?? stored.raw_json ?? '',
    status: stored.state === 'COMPLETE' ? 'complete' : unfinished,
    inputTokens: toAmount(stored.input_tokens),
    outputTokens: toAmount(stored.output_tokens),
    totalTokens: toAmount(stored.total_tokens),
    costRubles: toAmount(stored.cost_rubles),
    durationMilliseconds: toAmount(stored.duration_milliseconds),
  }
}

function updateMessage(known: ChatMessage, stored: ChatMessage) {
  const isAhead = isPending(known) && isPending(stored) && known.durationMilliseconds > stored.durationMilliseconds
  const isSettled = known.status === 'complete' || known.isStopped
  if (isAhead || (isSettled && stored.status !== 'complete')) return
  Object.assign(known, stored, { json: stored.json || known.json })
  if (stored.status === 'complete') known.errorMessage = undefined
}

/**
 * Brings an unbroken piece of the history into the chat: what the chat lacks gets its place from the messages around it. A
 * piece of which the chat holds nothing goes `before` the message with that key, or to the end.
 */
export function mergeMessages(
  { messages }: ChatThread,
  incoming: ChatMessage[],
  { before, streamingMessageId }: { before?: string; streamingMessageId?: string } = {},
) {
  const placeOf = (key?: string) => messages.findIndex((message) => keyOf(message) === key)
  let place = [...incoming.map(keyOf), before].map(placeOf).find((index) => index >= 0) ?? messages.length
  for (const stored of incoming) {
    const known = placeOf(keyOf(stored))
    if (known < 0) messages.splice(place, 0, stored)
    else {
      place = known
      const isStreaming = stored.role === 'assistant' && stored.id === streamingMessageId
      if (!isStreaming) updateMessage(messages[known], stored)
    }
    place++
  }
}

interface RequestMessage {
  role: 'system' | 'user' | 'assistant'
  content: string
}

function contextMessages(chat: ChatThread): RequestMessage[] {
  const exchanges = chat.messages.flatMap((question) => {
    const answer = question.role === 'user' && question.status === 'complete' && findAnswer(chat, question.id)
    // "Shorter, please": what was read before the stop belongs to the talk.
    const isRead = answer && (answer.isStopped ? answer.content : answer.status === 'complete')
    return isRead ? [[question, answer]] : []
  })
  return exchanges
    .slice(-CONTEXT_EXCHANGES)
    .flat()
    .map(({ role, content }) => ({ role, content }))
}

export function buildRequestMessages(chat: ChatThread, text: string): RequestMessage[] {
  const instruction = chat.settings.systemPrompt.trim()
  return [
    ...(instruction ? [{ role: 'system' as const, content: instruction }] : []),
    ...contextMessages(chat),
    { role: 'user', content: text },
  ]
}

import { ref } from 'vue'
import { createAbortError } from '@/core/errors/errors'
import { isRefusal } from '@/core/errors/refusals'
import { createServiceClient } from '@/core/transport/clients'
import { readPatience } from '@/core/transport/http'
import { generateUuid } from '@/core/uuid'
import { ApiKeyServiceHttpClient } from '@/service-definitions/llmManagerProtected.v1'
import type { AiModel } from '@/service-definitions/llmManagerPublic.v1'
import { gatewayRefusal } from '../gateway'
import { readCompletion } from './chatClient'
import { buildRequestMessages, findAnswer, newMessage, type ChatThread } from './chats'
import type { PlaygroundPage } from './playgroundPage'
import { streamCompletion } from './streamCompletion'

const TITLE_MAX_LENGTH = 60
/** A stream that has been silent for so long is left; the history goes on telling of its answer. */
const STREAM_PATIENCE = 60_000

/** One question at a time, from the prompt to the end of its answer's stream. */
export function usePromptSending(page: PlaygroundPage) {
  const service = createServiceClient(ApiKeyServiceHttpClient)
  const sending = ref(false)
  /** Lives here alone, and as long as the page. */
  let playgroundKey: string | undefined
  let request: AbortController | undefined

  /** The answer stays pending: the gateway goes on with it. */
  const abort = () => request?.abort()

  async function readKey() {
    const { data, error } = await page.owned(service.getOrCreatePlaygroundApiKey({}, { timeout: readPatience }))
    if (error || !data?.key) throw gatewayRefusal(error)
    return data.key
  }

  /** Gives the answer, whole or not; nothing when the question has not left and stands in the prompt again. */
  async function send(chat: ChatThread, model: AiModel) {
    const { title } = chat
    const text = chat.prompt.trim()
    const id = generateUuid()
    const modelName = model.display_name || model.api_name || ''
    const body = {
      ...chat.settings.parameters,
      model: model.api_name,
      messages: buildRequestMessages(chat, text),
      stream: true,
      stream_options: { include_usage: true },
    }

    sending.value = true
    page.streamingMessageId = id
    const { signal } = (request = new AbortController())
    let silence: ReturnType<typeof setTimeout> | undefined
    const waitForPiece = () => {
      clearTimeout(silence)
      silence = setTimeout(abort, STREAM_PATIENCE)
    }
    Object.assign(chat, { prompt: '', errorMessage: undefined, title: title || text.slice(0, TITLE_MAX_LENGTH) })
    chat.messages.push(newMessage(id, 'user', text, modelName), newMessage(id, 'assistant', '', modelName))
    // Taken from the chat: only what is written through it reaches the screen.
    const answer = findAnswer(chat, id)!

    let hasStarted = false
    try {
      playgroundKey ??= await readKey()
      if (signal.aborted) throw createAbortError()
      hasStarted = true
      waitForPiece()
      const pieces = readCompletion({ key: playgroundKey, idempotencyKey: `playground:${chat.id}:${id}`, body, signal })
      await streamCompletion(answer, pieces, () => {
        waitForPiece()
        page.ensureOwner()
        chat.persisted = true
      })
    } catch (error) {
      if (isRefusal(error, 'invalid_api_key')) playgroundKey = undefined
      if (!hasStarted) {
        const messages = chat.messages.filter((message) => message.id !== id)
        Object.assign(chat, { title, messages, prompt: [text, chat.prompt].filter(Boolean).join('\n') })
        page.reportError(error, chat)
      } else if (!signal.aborted) {
        answer.status = 'error'
        page.reportError(error, answer)
      }
    } finally {
      clearTimeout(silence)
      request.abort()
      page.streamingMessageId = ''
      sending.value = false
    }
    return hasStarted ? answer : undefined
  }

  return { sending, send, abort }
}

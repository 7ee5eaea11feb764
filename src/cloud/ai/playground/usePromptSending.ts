import { ref } from 'vue'
import { createAbortError } from '@/core/errors/errors'
import { accept, isRefusal } from '@/core/errors/refusals'
import { createServiceClient } from '@/core/transport/clients'
import { readPatience } from '@/core/transport/http'
import { generateUuid } from '@/core/uuid'
import { ApiKeyServiceHttpClient } from '@/service-definitions/llmManagerProtected.v1'
import type { AiModel } from '@/service-definitions/llmManagerPublic.v1'
import { gatewayRefusal } from '../gateway'
import { readCompletion } from './chatClient'
import { buildRequestMessages, findAnswer, newMessage, returnToPrompt, type ChatThread } from './chats'
import type { PlaygroundPage } from './playgroundPage'
import { streamCompletion } from './streamCompletion'

const TITLE_MAX_LENGTH = 60
/** A stream that has been silent for so long is left; the history goes on telling of its answer. */
const STREAM_PATIENCE = 60_000

/**
 * A question's way from the prompt to the end of its answer's stream. One stream is read at a time: the next question, which
 * another chat has asked, leaves it, and the history tells the rest of that answer.
 */
export function usePromptSending(page: PlaygroundPage) {
  const service = createServiceClient(ApiKeyServiceHttpClient)
  /** The question has not left yet: leaving it now would lose it. */
  const starting = ref(false)
  /** Lives here alone, and as long as the page. */
  let playgroundKey: string | undefined
  let request: AbortController | undefined

  /** The answer stays pending: the gateway goes on with it. */
  const abort = () => request?.abort()

  async function readKey() {
    const request = service.getOrCreatePlaygroundApiKey({}, { timeout: readPatience })
    const { key } = await accept(page.owned(request), 'data', gatewayRefusal)
    if (!key) throw gatewayRefusal()
    return key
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

    abort()
    starting.value = true
    page.streamingMessageId = id
    const own = (request = new AbortController())
    const { signal } = own
    let silence: ReturnType<typeof setTimeout> | undefined
    const waitForPiece = () => {
      clearTimeout(silence)
      silence = setTimeout(() => own.abort(), STREAM_PATIENCE)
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
      starting.value = false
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
        Object.assign(chat, { title, messages: chat.messages.filter((message) => message.id !== id) })
        returnToPrompt(chat, text)
        page.reportError(error, chat)
      } else if (!signal.aborted) {
        answer.status = 'error'
        page.reportError(error, answer)
      }
    } finally {
      clearTimeout(silence)
      own.abort()
      if (request === own) {
        page.streamingMessageId = ''
        starting.value = false
      }
    }
    return hasStarted ? answer : undefined
  }

  return { starting, send, abort }
}

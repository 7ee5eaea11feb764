/** Streamed chat completions of the AI endpoint. It is asked once, with the playground's key and nothing of the session. */
import { createParser } from 'eventsource-parser'
import type { Amount } from '@/service-definitions/llmManagerPublic.v1'
import { endpointAddress, gatewayRefusal } from '../gateway'

export interface CompletionPiece {
  choices?: { finish_reason?: string | null; delta?: { content?: string | null } }[]
  usage?: { prompt_tokens?: number; completion_tokens?: number; total_tokens?: number; cost_rub?: Amount | null } | null
  error?: { code?: string }
}

interface CompletionCall {
  key: string
  /** The gateway files the exchange in the history under the ids in it. */
  idempotencyKey: string
  body: object
  signal: AbortSignal
}

async function refusalOf(response: Response) {
  const reply = (await response.json().catch(() => null)) as CompletionPiece | null
  const code = { 401: 'invalid_api_key', 402: 'payment_required' }[response.status as 401 | 402]
  return gatewayRefusal({ code: code ?? reply?.error?.code })
}

export async function* readCompletion({ key, idempotencyKey, body, signal }: CompletionCall) {
  const response = await fetch(`${endpointAddress()}/chat/completions`, {
    method: 'POST',
    headers: { Authorization: `Bearer ${key}`, 'Content-Type': 'application/json', 'Idempotency-Key': idempotencyKey },
    body: JSON.stringify(body),
    credentials: 'omit',
    redirect: 'error',
    signal,
  })
  if (!response.ok || !response.body) throw await refusalOf(response)

  const events: string[] = []
  const parser = createParser({ onEvent: ({ data }) => void (data && events.push(data)) })
  const decoder = new TextDecoder()
  const reader = response.body.getReader()
  let isFinished = false
  for (let read = await reader.read(); !read.done; read = await reader.read()) {
    parser.feed(decoder.decode(read.value, { stream: true }))
    for (const data of events.splice(0)) {
      if (data === '[DONE]') return
      const piece = JSON.parse(data) as CompletionPiece
      if (piece.error) throw gatewayRefusal(piece.error)
      isFinished ||= !!piece.choices?.some((choice) => choice.finish_reason)
      yield piece
    }
  }
  // A proxy may close a broken stream in good order; half an answer must not pass for a whole one.
  if (!isFinished) throw gatewayRefusal()
}

import { t } from '@/core/text/i18n'
import { toAmount } from '../gateway'
import type { CompletionPiece } from './chatClient'
import type { ChatMessage } from './chats'

/** Every change has the whole answer parsed anew, so a long one waits longer: 20,000 characters, a tenth of a second. */
const CHARACTERS_PER_MS_OF_PAUSE = 200

function applyUsage(message: ChatMessage, { usage }: CompletionPiece) {
  if (!usage) return
  message.inputTokens = toAmount(usage.prompt_tokens)
  message.outputTokens = toAmount(usage.completion_tokens)
  message.totalTokens = toAmount(usage.total_tokens)
  const cost = Number(usage.cost_rub ?? NaN)
  if (Number.isFinite(cost) && cost >= 0) message.costRubles = cost
}

/** Writes the pieces into the answer, at most once a frame. After a failure it holds what has arrived and is still pending. */
export async function streamCompletion(
  answer: ChatMessage,
  pieces: AsyncIterable<CompletionPiece>,
  onPiece: () => void,
) {
  const startedAt = Date.now()
  let content = ''
  let isTruncated = false
  let shownAt = 0
  let frame: number | undefined

  function show() {
    shownAt = Date.now()
    Object.assign(answer, { content, durationMilliseconds: shownAt - startedAt })
  }
  function showWhenDue() {
    const isDue = Date.now() - shownAt >= content.length / CHARACTERS_PER_MS_OF_PAUSE
    frame = isDue ? undefined : requestAnimationFrame(showWhenDue)
    if (isDue) show()
  }

  try {
    for await (const piece of pieces) {
      onPiece()
      isTruncated ||= !!piece.choices?.some((choice) => choice.finish_reason === 'length')
      content += piece.choices?.[0]?.delta?.content ?? ''
      applyUsage(answer, piece)
      frame ??= requestAnimationFrame(showWhenDue)
    }
    answer.status = content ? 'complete' : 'error'
    if (isTruncated) answer.warningMessage = t('Превышен бюджет токенов на генерацию ответа')
  } finally {
    if (frame !== undefined) cancelAnimationFrame(frame)
    show()
  }
}

/** What the playground has recorded, and the answers that it is still producing. */
import type { PlaygroundChatSettings, PlaygroundResponse } from '@/service-definitions/llmManagerProtected.v1'
import { startJob } from '../server/jobs'
import { worldState, type World } from '../server/world'
import { models } from './catalogue'

/**
 * The clock fields do double duty: producedText and responseOf derive the progress of a streaming
 * answer from them, so no partial text has to be stored.
 */
export interface Exchange {
  id: string
  question: string
  /** The whole of it, also while only its beginning has been produced. */
  answer: string
  modelName: string
  state: 'STREAMING' | 'COMPLETE' | 'ERROR'
  startedAt: number
  /**
   * While the answer streams this is its planned length and must not be zero, as producedText
   * divides by it; when the job ends, produce replaces it with the time that really passed.
   */
  durationMs: number
  requestJson: string
  responseJson?: string
}
export interface Chat {
  id: string
  title: string
  updatedAt: string
  settings: PlaygroundChatSettings
  exchanges: Exchange[]
}

export const dailyLimit = 50
export const playground = worldState(() => ({ key: `pg-${crypto.randomUUID()}`, spent: 0 }))

export const sampleAnswer = `Вот короткое сравнение способов **кешировать** страницы сайта.

| Способ | Где хранит | Когда подходит |
| --- | --- | --- |
| Файлы | на диске | небольшой сайт |
| Redis | в памяти | много посетителей |

Пример настройки:

\`\`\`nginx
location / {
  proxy_cache pages;
  proxy_cache_valid 200 10m;
}
\`\`\`

1. Включите кеш.
2. Проверьте заголовок \`X-Cache\`.

Готово: страницы открываются быстрее.`

/**
 * The visible part grows with the clock: 400 characters planned over 10 000 ms show the first 100
 * after 2 500 ms. Once the planned time is over, slice simply returns the whole text, even if the
 * state has not changed yet.
 */
export function producedText({ answer, state, startedAt, durationMs }: Exchange) {
  if (state !== 'STREAMING') return answer
  return answer.slice(0, Math.floor((answer.length * (Date.now() - startedAt)) / durationMs))
}

/**
 * Three characters count as one token, rounded up, so a question of 10 characters costs 4. The
 * model name must be in the catalogue, because its prices are read without a check.
 */
export function usageOf({ question, answer, modelName }: Exchange) {
  const model = models.find(({ api_name }) => api_name === modelName)!
  const [input, output] = [question, answer].map(({ length }) => Math.ceil(length / 3))
  // Prices are per million tokens, hence the division by 1e6 below. Six decimals keep the cost of
  // a short answer from rounding to zero.
  const cost =
    input * Number(model.input_price_per_million_tokens) + output * Number(model.output_price_per_million_tokens)
  return {
    prompt_tokens: input,
    completion_tokens: output,
    total_tokens: input + output,
    cost_rub: (cost / 1e6).toFixed(6),
  }
}

export function responseOf(exchange: Exchange): PlaygroundResponse {
  const { id, state, modelName, startedAt, durationMs } = exchange
  const response = { message_id: id, state, model_name: modelName, content: producedText(exchange) }
  // A streaming answer reports the time elapsed so far and no usage, because usageOf counts the
  // whole answer and would give away its final length.
  if (state === 'STREAMING') return { ...response, duration_milliseconds: Date.now() - startedAt }
  const usage = usageOf(exchange)
  return {
    ...response,
    input_tokens: String(usage.prompt_tokens),
    output_tokens: String(usage.completion_tokens),
    total_tokens: String(usage.total_tokens),
    cost_rubles: usage.cost_rub,
    duration_milliseconds: durationMs,
  }
}

/** The answer is finished and charged whether or not anybody still listens. */
export function produce(world: World, exchange: Exchange) {
  // The start must be set before the job runs, since both the visible text and the final duration
  // are counted from it.
  Object.assign(exchange, { state: 'STREAMING', startedAt: Date.now() })
  startJob(world, exchange.durationMs, () => {
    // An empty answer is how an exchange is made to fail.
    exchange.state = exchange.answer ? 'COMPLETE' : 'ERROR'
    exchange.durationMs = Date.now() - exchange.startedAt
    // The cost comes as text and has to become a number before it is added. A failed exchange
    // still pays for the tokens of its question.
    playground(world).spent += Number(usageOf(exchange).cost_rub)
  })
}

/**
 * The number gives both the ids and the age: chat 0 was updated one hour ago, chat 4 five hours
 * ago. Fields given in an answer replace the defaults, and a missing question falls back to the
 * title.
 */
function seedChat(number: number, title: string, answers: Partial<Exchange>[], temperature = 0.7): Chat {
  return {
    id: `chat-${number}`,
    title,
    updatedAt: new Date(Date.now() - (number + 1) * 3_600_000).toISOString(),
    settings: { model_id: '1', parameters: { temperature: { number_value: temperature } } },
    exchanges: answers.map(({ question = title, ...own }, index) => ({
      id: `message-${number}-${index}`,
      question,
      answer: sampleAnswer,
      modelName: 'ridge-4',
      state: 'COMPLETE',
      startedAt: 0,
      durationMs: 1234,
      requestJson: JSON.stringify({ model: 'ridge-4', messages: [{ role: 'user', content: question }] }),
      ...own,
    })),
  }
}

/** Newest first. */
export const chats = worldState((world): Chat[] => {
  if (world.kind !== 'demo') return []
  const special = [
    seedChat(0, 'Как ускорить сайт?', [{}]),
    seedChat(
      1,
      'Долгий разговор',
      Array.from({ length: 60 }, (_, index) => ({ question: `Вопрос № ${index + 1}` })),
    ),
    seedChat(2, 'Ответ ещё пишется', [{ durationMs: 10_000 }]),
    seedChat(3, 'Неудачный ответ', [{ answer: 'Начну с того, что', state: 'ERROR' }], 0),
    seedChat(4, 'Повреждённая запись', [{ responseJson: '{"choices": [{"delta": ' }]),
  ]
  // Seeds are complete by default, so this one is restarted to stream for its ten seconds. The
  // index must follow the order of the list above.
  produce(world, special[2].exchanges[0])
  const topics = [
    'Описание товара',
    'Письмо клиенту',
    'Запрос к базе данных',
    'Правило для .htaccess',
    'Идеи для блога',
  ]
  // Numbering goes on from the five special chats, which keeps the ids unique and each chat an
  // hour older than the one before.
  const others = Array.from({ length: 55 }, (_, index) =>
    seedChat(index + 5, `${topics[index % 5]} ${index + 1}`, [{}]),
  )
  return [...special, ...others]
})

/**
 * The AI endpoint, with canned answers. A word in the question chooses what happens:
 * "обрежь" or "cutoff", "промолчи" or "empty", "402", "обрыв" or "disconnect", "длинный" or "long", "разметка" or "markup".
 */
import { setTimeout as pause } from 'node:timers/promises'
import { models, parametersOf } from '../ai/catalogue'
import {
  chats,
  dailyLimit,
  playground,
  produce,
  producedText,
  sampleAnswer,
  usageOf,
  type Chat,
  type Exchange,
} from '../ai/chats'
import { EventStream } from '../server/http'
import { implementOpenPath } from '../server/implement'
import { allWorlds, type World } from '../server/world'

interface CompletionRequest {
  model: string
  messages: { role: string; content: string }[]
  /**
   * Every field beyond the known ones is taken for a model parameter and checked against the
   * model's list.
   */
  [parameter: string]: unknown
}
interface Script {
  answer: string
  durationMs: number
  finishReason?: string
  /** Characters after which the connection breaks. */
  breaksAfter?: number
}

/**
 * The first match wins, so a question with both "cutoff" and "long" is cut off. The bounds keep
 * "along" from matching; the Russian word has none because `\b` in JavaScript knows only Latin
 * letters, digits and the underscore.
 */
const scripts: [RegExp, Script][] = [
  [/обрежь|cutoff/i, { answer: sampleAnswer.slice(0, 44), durationMs: 500, finishReason: 'length' }],
  [/промолчи|empty/i, { answer: '', durationMs: 500 }],
  [/обрыв|disconnect/i, { answer: sampleAnswer, durationMs: 6000, breaksAfter: 40 }],
  [/длинный|\blong\b/i, { answer: `${sampleAnswer}\n\n`.repeat(55), durationMs: 30_000 }],
  [
    /разметка|markup/i,
    {
      answer:
        'Тег <img src=x onerror="alert(1)"> и [ссылка](javascript:alert(1)).\n\n![схема](https://pictures.example/a.png?q=secret)\n\n```html\n<script>alert(1)',
      durationMs: 1500,
    },
  ],
]
const usualScript: Script = { answer: sampleAnswer, durationMs: 2000 }

const event = (data: object) => `data: ${JSON.stringify(data)}\n\n`

/**
 * Follows an exchange that is being produced elsewhere: each round sends what has been added since
 * the last one, about every 10 ms.
 */
async function* stream(exchange: Exchange, { finishReason = 'stop', breaksAfter = Infinity }: Script) {
  let sent = 0
  for (let isOver = false; !isOver;) {
    // The state is read at the start of a round and tested only after it, so the text that came
    // last is still sent when production has ended.
    isOver = exchange.state !== 'STREAMING'
    const produced = producedText(exchange).slice(0, breaksAfter)
    // Twelve new characters become pieces of 5, 5 and 2. The `s` flag lets a piece contain line
    // breaks, and a round with nothing new gives null, hence the empty list.
    const pieces = produced.slice(sent).match(/.{1,5}/gs) ?? []
    sent = produced.length
    const bytes = Buffer.from(pieces.map((content) => event({ choices: [{ delta: { content } }] })).join(''))
    // Cuts as networks do: in the middle of an event, and of a Russian letter if there is one.
    const middle = bytes.findLastIndex((byte) => byte >= 0xc0) + 1 || bytes.length >> 1
    // In UTF-8 a byte from 0xC0 up begins a letter of several bytes, so cutting right after the
    // last such byte splits that letter. If there is none, -1 + 1 is 0 and the cut falls at half
    // the length.
    yield bytes.subarray(0, middle)
    await pause(10)
    // Thrown between the two halves, so the reader is left with an unfinished event. Without a
    // limit `breaksAfter` is Infinity and this is never true.
    if (sent >= breaksAfter) throw new Error('The connection breaks')
    yield bytes.subarray(middle)
  }
  const ending =
    event({ choices: [{ delta: {}, finish_reason: finishReason }] }) + event({ choices: [], usage: usageOf(exchange) })
  yield Buffer.from(`${ending}data: [DONE]\n\n`)
}

/** The chat goes to the top of the history. */
function file(world: World, id: string, settings: Chat['settings'], exchange: Exchange) {
  const all = chats(world)
  const index = all.findIndex((chat) => chat.id === id)
  // A known chat is taken out of its place and keeps its title and exchanges, but gets the new
  // settings. An unknown id starts a chat titled with the first 60 characters of the question.
  const [{ title, exchanges }] =
    index < 0 ? [{ title: exchange.question.slice(0, 60), exchanges: [] }] : all.splice(index, 1)
  all.unshift({ id, title, settings, updatedAt: new Date().toISOString(), exchanges: [...exchanges, exchange] })
}

export default implementOpenPath('POST', '/v1/chat/completions', (message, _, call) => {
  // The checks below count on this not returning: after `?? refuse(...)` the world, the ids and
  // the model are taken to be there.
  const refuse = (status: number, code: string) => call.fail(status, { error: { code, message: code } })
  const request = message as CompletionRequest
  const world = allWorlds().find((known) => playground(known).key === call.token) ?? refuse(401, 'invalid_api_key')
  // The first group is greedy, so the last colon divides the two: "playground:a:b:c" gives the
  // chat "a:b" and the exchange "c".
  const [, chatId, id] =
    /^playground:(.+):(.+)$/.exec(String(call.headers['idempotency-key'])) ?? refuse(400, 'invalid_request')
  const model = models.find(({ api_name }) => api_name === request.model) ?? refuse(404, 'MODEL_NOT_FOUND')
  if (!model.active) refuse(400, 'MODEL_NOT_ACTIVE')

  const parameters = Object.entries(request).filter(
    ([name]) => !['model', 'messages', 'stream', 'stream_options'].includes(name),
  )
  if (parameters.some(([name]) => !parametersOf(model).some((known) => known.name === name)))
    refuse(400, 'unsupported_parameter')
  const question = request.messages.at(-1)!.content
  // Like the other refusals, this comes before the exchange is filed, so a refused question leaves
  // no trace in the history.
  if (question.includes('402') || playground(world).spent >= dailyLimit) refuse(402, 'payment_required')

  const script = scripts.find(([words]) => words.test(question))?.[1] ?? usualScript
  const { answer, durationMs } = script
  const exchange: Exchange = {
    id,
    question,
    answer,
    durationMs,
    modelName: request.model,
    state: 'STREAMING',
    startedAt: Date.now(),
    requestJson: JSON.stringify(request),
  }
  const settings = {
    model_id: model.id,
    system_prompt: request.messages.find(({ role }) => role === 'system')?.content,
    parameters: Object.fromEntries(
      parameters.map(([name, value]) => [
        name,
        typeof value === 'number' ? { number_value: value } : { string_value: String(value) },
      ]),
    ),
  }
  // One exchange object goes to the history, to `produce` and to the stream. The stream sees
  // progress only through it, so a copy in any of these places would keep it waiting.
  file(world, chatId, settings, exchange)
  produce(world, exchange)
  return new EventStream(stream(exchange, script))
})

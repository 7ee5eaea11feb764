/*
 * Answers requests about API keys and about the chat history of the playground. Keys live in
 * per-world state that the handlers change in place, and every look at the list first adds some
 * usage to the keys in use. Settings pass one shared check before a key is created or updated.
 * Chats are only read or deleted here: each stored exchange is split into a question and an
 * answer, and lists are cut into pages by a cursor.
 */
import {
  ApiKeyServiceHttpClient,
  PlaygroundHistoryServiceHttpClient,
  type ApiKey,
  type ApiKeySettings,
  type PlaygroundMessage,
} from '@/service-definitions/llmManagerProtected.v1'
import { models, retiredModel } from '../ai/catalogue'
import { chats, dailyLimit, playground, responseOf, type Exchange } from '../ai/chats'
import { daysAgo } from '../server/dates'
import { implement, refuse } from '../server/implement'
import { nextId, worldState, type World } from '../server/world'

/**
 * Builds a plausible key from one number, the amount spent this month. For 1200 it reports 8400
 * requests and 3600 for all time, created 70 days ago. With 0 the key is new and has never been
 * used. The fields in own come last and override everything, even the name.
 */
function newKey(name: string, spent: number, own: ApiKey = {}): ApiKey {
  const id = String(nextId())
  return {
    id,
    name,
    status: 'API_KEY_STATUS_ACTIVE',
    secret_mask: `zr-a7Qx${id.slice(-4)}`,
    created_at: daysAgo(spent ? 70 : 0),
    last_used_at: spent ? daysAgo(0.1) : undefined,
    rpm_limit: 600,
    model_access: { model_id: ['1', '2'] },
    requests_count: String(Math.round(spent * 7)),
    spendings: [
      { period_kind: 'PERIOD_KIND_MONTH', amount: String(spent) },
      { period_kind: 'PERIOD_KIND_ALL_TIME', amount: String(spent * 3) },
    ],
    ...own,
  }
}

/**
 * Only the demo world starts with sample keys; in other worlds the list begins empty.
 */
const keys = worldState((world): ApiKey[] =>
  world.kind === 'demo'
    ? [
        newKey('Бот поддержки', 1200, { description: 'Отвечает посетителям магазина', monthly_price_limit: 1500 }),
        newKey('Генератор описаний', 500, { monthly_price_limit: 500 }),
        newKey('Тестовый стенд', 12.4, { status: 'API_KEY_STATUS_DISABLED' }),
        newKey('Запасной ключ', 0),
        newKey('Production', 4310.55, {
          secret_mask: 'zr-b81Kd0042',
          model_access: { model_id: ['1', '2', '3', '4', '5'] },
        }),
        newKey('Старая интеграция', 1.3, { model_access: { model_id: ['2', retiredModel.id!] } }),
      ]
    : [],
)
const findKey = (world: World, id: string) => keys(world).find((key) => key.id === id)

/** Between two looks, the keys that are in use and have no limit have served another request. */
function serveRequests(world: World) {
  for (const key of keys(world)) {
    // Disabled, unused and limited keys stand still. A monthly limit of 0 is falsy and so counts
    // as no limit.
    if (key.status !== 'API_KEY_STATUS_ACTIVE' || !key.last_used_at || key.monthly_price_limit) continue
    key.requests_count = String(Number(key.requests_count) + 1)
    // Both periods grow by the same 0.14. Amounts are strings, so they are parsed, added and fixed
    // to two decimals: 4310.55 becomes 4310.69.
    key.spendings!.forEach((spending) => (spending.amount = (Number(spending.amount) + 0.14).toFixed(2)))
  }
}

function settingsFault({ name, description = '', monthly_price_limit, model_access }: ApiKeySettings) {
  if (!name || name.length > 256) return 'INVALID_NAME'
  if (description.length > 1024) return 'INVALID_DESCRIPTION'
  // The negated comparison also catches NaN, so a missing limit is refused just like a negative
  // one. 0 is accepted.
  if (!(Number(monthly_price_limit) >= 0)) return 'INVALID_MONTHLY_PRICE_LIMIT'
  // The retired model is added to the search so that its id is recognised and judged by its active
  // flag, not reported as unknown. An empty choice passes both checks.
  const chosen = (model_access?.model_id ?? []).map((id) => [...models, retiredModel].find((model) => model.id === id))
  if (chosen.includes(undefined)) return 'MODEL_NOT_FOUND'
  return chosen.every((model) => model?.active) ? undefined : 'MODEL_NOT_ACTIVE'
}

/** A change is answered without the key's usage. */
const changed = (key: ApiKey) => ({
  data: { api_key: { ...key, spendings: [], requests_count: '0', last_used_at: undefined } },
})

/** The cursor names the last item of the page before. */
function pageOf<Item>(items: Item[], nameOf: (item: Item) => string, cursor: string, limit: string) {
  // A cursor that names no item gives -1 + 1 = 0, the start of the list. For a, b, c, d, e with
  // cursor b and limit 2, start is 2, the page is c and d, and 4 < 5 means there is more, with d
  // as the next cursor. The limit must be at least 1 for a next cursor to exist.
  const start = items.findIndex((item) => nameOf(item) === cursor) + 1
  const page = items.slice(start, start + Number(limit))
  const has_more = start + page.length < items.length
  return { page, has_more, next_cursor: has_more ? nameOf(page.at(-1)!) : undefined }
}

const findChat = (world: World, id: string) => chats(world).find((chat) => chat.id === id)
const findExchange = (world: World, chatId: string, id: string) =>
  findChat(world, chatId)?.exchanges.find((exchange) => exchange.id === id)

/**
 * The question comes before its answer, an order that listPlaygroundMessages relies on when it
 * reverses the whole list.
 */
const messagesOf = (exchange: Exchange): PlaygroundMessage[] => [
  { message_id: exchange.id, role: 'PLAYGROUND_MESSAGE_ROLE_USER', state: 'COMPLETE', content: exchange.question },
  { ...responseOf(exchange), role: 'PLAYGROUND_MESSAGE_ROLE_ASSISTANT' },
]

export default [
  ...implement(ApiKeyServiceHttpClient, {
    listApiKeys(_, world) {
      // Usage must grow before the list is read, so that repeated polling shows movement.
      serveRequests(world)
      return { data: { api_keys: keys(world) } }
    },
    createApiKey(settings, world) {
      const fault = keys(world).length >= 25 ? 'LIMIT_EXCEEDED' : settingsFault(settings)
      if (fault) return refuse(fault)
      // The full key appears only in this reply. What is stored is a mask of its first 5 and last
      // 6 characters, so it can't be shown again later.
      const key = `zr-${crypto.randomUUID().replaceAll('-', '')}`
      const api_key = newKey('', 0, { ...settings, secret_mask: key.slice(0, 5) + key.slice(-6) })
      // New keys go to the front of the list.
      keys(world).unshift(api_key)
      return { data: { api_key, key } }
    },
    updateApiKey(settings, world) {
      const key = findKey(world, settings.id)
      if (!key) return refuse('KEY_NOT_FOUND')
      const fault = settingsFault(settings)
      // Settings are merged into the stored key, so fields that the request does not carry stay as
      // they are.
      return fault ? refuse(fault) : changed(Object.assign(key, settings))
    },
    setApiKeyActivity({ id, active }, world) {
      const key = findKey(world, id)
      if (!key) return refuse('KEY_NOT_FOUND')
      key.status = active ? 'API_KEY_STATUS_ACTIVE' : 'API_KEY_STATUS_DISABLED'
      return changed(key)
    },
    deleteApiKey({ id }, world) {
      const key = findKey(world, id)
      if (!key) return refuse('KEY_NOT_FOUND')
      keys(world).splice(keys(world).indexOf(key), 1)
      return {}
    },
    getOrCreatePlaygroundApiKey: (_, world) => ({ data: { key: playground(world).key } }),
    // Spending beyond the daily limit shows as 0.000000, never as a negative balance.
    getPlaygroundBalance: (_, world) => ({
      data: {
        daily_limit: dailyLimit,
        available_balance: Math.max(0, dailyLimit - playground(world).spent).toFixed(6),
      },
    }),
  }),
  ...implement(PlaygroundHistoryServiceHttpClient, {
    listPlaygroundChats({ cursor, limit }, world) {
      const { page, ...more } = pageOf(chats(world), ({ id }) => id, cursor, limit)
      const listed = page.map(({ id, title, updatedAt, settings }) => ({
        chat_id: id,
        title,
        updated_at: updatedAt,
        settings,
      }))
      return { data: { chats: listed, ...more } }
    },
    listPlaygroundMessages({ chat_id, cursor, limit }, world) {
      const exchanges = findChat(world, chat_id)?.exchanges
      if (!exchanges) return refuse('NOT_FOUND')
      // Reversing puts the newest exchange first, and within each exchange the answer before the
      // question.
      const all = exchanges.flatMap(messagesOf).reverse()
      // Question and answer are found under the same message id, so the cursor needs the role as
      // well to point at one of them.
      const { page, ...more } = pageOf(all, ({ role, message_id }) => `${role}:${message_id}`, cursor, limit)
      // Taken from all exchanges of the chat, so an answer still streaming is reported even if it
      // isn't on this page.
      const active_response_ids = exchanges.filter(({ state }) => state === 'STREAMING').map(({ id }) => id)
      return { data: { messages: page, active_response_ids, ...more } }
    },
    getPlaygroundResponse({ chat_id, message_id }, world) {
      const exchange = findExchange(world, chat_id, message_id)
      return exchange ? { data: responseOf(exchange) } : refuse('NOT_FOUND')
    },
    getPlaygroundMessageJson({ chat_id, message_id, role }, world) {
      const exchange = findExchange(world, chat_id, message_id)
      if (!exchange) return refuse('NOT_FOUND')
      if (role === 'PLAYGROUND_MESSAGE_ROLE_USER') return { raw_json: exchange.requestJson }
      // Without a recorded response, the answer is wrapped as a list with a single streaming
      // chunk.
      return {
        raw_json: exchange.responseJson ?? JSON.stringify([{ choices: [{ delta: { content: exchange.answer } }] }]),
      }
    },
    deletePlaygroundChat({ chat_id }, world) {
      const chat = findChat(world, chat_id)
      if (!chat) return refuse('NOT_FOUND')
      chats(world).splice(chats(world).indexOf(chat), 1)
      return { success: true }
    },
  }),
]

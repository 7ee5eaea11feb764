/** The models of the AI gateway, the same for everybody. */
import type {
  AiModel,
  LocalizedText,
  ModelDeveloper,
  ModelParameter,
  ModelTag,
} from '@/service-definitions/llmManagerPublic.v1'

/**
 * The English text is left out when there is none, so a reader of the list must be ready to find
 * only the Russian one, as with "Grain Slovo".
 */
const text = (ru: string, en?: string): LocalizedText[] => [
  { locale: 'RU', value: ru },
  ...(en ? [{ locale: 'EN' as const, value: en }] : []),
]

/**
 * A code has to equal the first word of its models' names in lower case, because model() derives
 * developer_code from the name. The logo is optional: "sova" has none.
 */
export const developers: ModelDeveloper[] = [
  { code: 'ridge', name: 'Ridge Labs', logo_url: '/icons/developerRidge-32-filled.svg' },
  { code: 'tide', name: 'Tidewater', logo_url: '/icons/developerTide-32-filled.svg?v=2' },
  { code: 'grain', name: 'Grain AI', logo_url: '/icons/developerGrain-32-filled.svg' },
  { code: 'sova', name: 'Sova' },
]

/**
 * The codes are what the marks of model() refer to. Tags with is_filter also carry a filter_title;
 * "beta" has neither and serves as a badge alone.
 */
export const tags: ModelTag[] = [
  {
    code: 'best',
    title: text('Рекомендуем', 'Recommended'),
    filter_title: text('Рекомендуемые', 'Recommended'),
    tooltip: text('Подходит для большинства задач', 'Fits most tasks'),
    tag_class: 'RECOMMENDED',
    is_filter: true,
  },
  {
    code: 'code',
    title: text('Код', 'Code'),
    filter_title: text('Для программирования', 'For coding'),
    is_filter: true,
  },
  { code: 'fast', title: text('Быстрая', 'Fast'), filter_title: text('Быстрые', 'Fast'), is_filter: true },
  {
    code: 'beta',
    title: text('Бета', 'Beta'),
    tooltip: text('Может измениться', 'May change'),
    tag_class: 'EXPERIMENTAL',
  },
]

/** A tag with "-" before it is no badge. */
function model(
  id: number,
  name: string,
  context: number,
  prices: number[],
  marks: string,
  about: LocalizedText[],
): AiModel {
  // The API name and the developer come from the display name: "Ridge 4 Mini" gives "ridge-4-mini"
  // and "ridge", so renaming a model changes both. The marks "best -code" give a visible "best"
  // and a hidden "code"; empty marks give no tag field value at all. The prices are read in the
  // order input, output, cached input, cache write, and those missing from a shorter list stay
  // undefined.
  return {
    id: String(id),
    display_name: name,
    api_name: name.toLowerCase().replaceAll(' ', '-'),
    developer_code: name.split(' ')[0].toLowerCase(),
    description: about,
    tag: marks.match(/\S+/g)?.map((mark) => ({ code: mark.replace('-', ''), is_visible: !mark.startsWith('-') })),
    type: 'AI_MODEL_TYPE_CHAT',
    active: true,
    context_size: String(context),
    input_price_per_million_tokens: prices[0],
    output_price_per_million_tokens: prices[1],
    cached_input_price_per_million_tokens: prices[2],
    cache_write_price_per_million_tokens: prices[3],
  }
}

/**
 * The ids matter beyond this list, since parametersOf picks models by them. Where an entry differs
 * from what model() gives, the spread comes first and the changed field after it; the other way
 * round, the chat type or active: true would win.
 */
export const models: AiModel[] = [
  model(
    1,
    'Ridge 4',
    400_000,
    [250, 1200, 25, 310],
    'best -code',
    text('Универсальная модель для сложных задач', 'A general model for hard tasks'),
  ),
  model(
    2,
    'Ridge 4 Mini',
    128_000,
    [30, 120],
    'fast',
    text('Недорогая модель на каждый день', 'An inexpensive everyday model'),
  ),
  model(3, 'Ridge Coder', 256_000, [180, 900], 'code', text('Пишет и объясняет код', 'Writes and explains code')),
  model(
    4,
    'Tide Deep',
    1_048_576,
    [420, 2100],
    'best beta',
    text('Рассуждает, прежде чем ответить', 'Reasons before it answers'),
  ),
  model(5, 'Tide Swift', 2_000_000, [12.5, 48], 'fast', text('Читает длинные документы', 'Reads long documents')),
  model(6, 'Tide Writer', 200_000, [140, 700], '', text('Тексты для сайтов и писем', 'Texts for sites and letters')),
  model(7, 'Grain Large', 131_072, [95, 380], '-code', text('Модель с открытыми весами', 'A model with open weights')),
  model(
    8,
    'Grain Small',
    32_768,
    [8, 24],
    '-fast',
    text('Для классификации и коротких ответов', 'For sorting and short answers'),
  ),
  model(9, 'Grain Slovo', 64_000, [60, 240], '', text('Обучена на русских текстах')),
  model(10, 'Sova Chat', 16_000, [20, 60], 'beta', text('Небольшая диалоговая модель', 'A small chat model')),
  {
    ...model(11, 'Ridge Vector', 8192, [4, 0], '', text('Векторы для поиска по смыслу', 'Vectors for semantic search')),
    type: 'AI_MODEL_TYPE_EMBEDDING',
  },
  { ...model(12, 'Ridge 3', 32_000, [300, 900], '', text('Прошлое поколение', 'The last generation')), active: false },
]

/** Gone from the catalogue; an old key still names it. */
export const retiredModel: AiModel = { ...model(90, 'Tide Classic', 8000, [90, 180], '', []), active: false }

/**
 * Offered for every chat model, with the same limits whatever its context size. "stop" is
 * described but has no control and no visibility in the playground.
 */
const parameters: ModelParameter[] = [
  {
    name: 'temperature',
    title: text('Температура', 'Temperature'),
    description: text('Разнообразие ответов', 'How much the answers vary'),
    hint: text('Чем выше, тем неожиданнее ответ', 'The higher, the less expected the answer'),
    control: 'SLIDER',
    is_visible_in_playground: true,
    numeric: { min: 0, max: 2, step: 0.1, default_value: 1 },
  },
  {
    name: 'max_tokens',
    title: text('Максимум токенов', 'Token limit'),
    description: text('Наибольшая длина ответа', 'The greatest length of an answer'),
    control: 'NUMBER',
    is_visible_in_playground: true,
    numeric: { min: 1, max: 16_000, step: 1, integer_only: true, default_value: 8000 },
  },
  {
    name: 'stop',
    description: text('Строки, на которых ответ заканчивается', 'Texts that end the answer'),
    control: 'NONE',
  },
]
/**
 * Kept apart from the common parameters because only some models take it. The options use their
 * own value as the title, under the Russian locale only.
 */
const reasoning: ModelParameter = {
  name: 'reasoning_effort',
  title: text('Глубина рассуждений', 'Reasoning effort'),
  description: text('Сколько модель думает перед ответом', 'How long the model thinks first'),
  control: 'SELECT',
  is_visible_in_playground: true,
  string: {
    default_value: 'medium',
    option: ['none', 'low', 'medium', 'high', 'xhigh'].map((value) => ({ value, title: text(value) })),
  },
}

/**
 * The embedding model gets an empty list. "Ridge 4" (id 1) and "Tide Deep" (id 4) get a new list
 * of four with the reasoning effort last; other chat models get the shared list itself, so a
 * caller must not change the result.
 */
export function parametersOf({ id, type }: AiModel) {
  if (type !== 'AI_MODEL_TYPE_CHAT') return []
  return id === '1' || id === '4' ? [...parameters, reasoning] : parameters
}

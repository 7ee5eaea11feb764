import { computed } from 'vue'
import { currentLocale, t } from '@/core/text/i18n'
import { matchesSearch } from '@/core/text/search'
import type {
  AiModel,
  Amount,
  LocalizedText,
  ModelDeveloper,
  ModelParameter,
  ModelTag,
  NumericParameterSpec,
} from '@/service-definitions/llmManagerPublic.v1'
import { measured } from '@/uikit/text/figures'
import { toAmount } from '../gateway'

export interface ModelBadge {
  id: string
  text: string
  color: 'success' | 'primary'
  tooltip: string
}
export interface ModelMetadata {
  provider: string
  description: string
  badges: ModelBadge[]
}
export interface ModelApiParameter {
  value: string
  title: string
  description: string
}

/** In the interface's language, else in Russian. */
export function localize(texts: LocalizedText[] = []) {
  const valueIn = (wanted: string) => texts.find(({ locale }) => locale === wanted)?.value
  return valueIn(currentLocale() === 'en' ? 'EN' : 'RU') ?? valueIn('RU') ?? ''
}

export const getModelApiParameters = (parameters: ModelParameter[]): ModelApiParameter[] =>
  parameters.map(({ name = '', title, description }) => ({
    value: name,
    title: localize(title),
    description: localize(description),
  }))

export const hasModelFilter = (model: AiModel, code: string) => !!model.tag?.some((link) => link.code === code)

export const rangeOf = ({ min = 0, max = 0, step = 1 }: NumericParameterSpec = {}) => ({
  min: Number(min),
  max: Number(max),
  step: Number(step),
})

export function isNumericParameterValid(spec: NumericParameterSpec, value: unknown) {
  if (typeof value !== 'number') return false
  const { min, max, step } = rangeOf(spec)
  const steps = (value - min) / step
  if (![value, min, max, step, steps].every(Number.isFinite) || step <= 0 || value < min || value > max) return false
  if (spec.integer_only && ![value, min, max, step].every(Number.isInteger)) return false
  return Math.abs(steps - Math.round(steps)) <= 1e-8 * Math.max(1, Math.abs(steps))
}

export function formatModelContextSize(size: Amount | undefined) {
  const tokens = toAmount(size)
  if (tokens >= 1e6) return t('{0}M ткн.', [measured(tokens / 1e6, '', { fraction: 1, normalizeZeros: false })])
  return tokens >= 1000
    ? t('{0}K ткн.', [measured(tokens / 1000, '', { fraction: 0 })])
    : t('{0} ткн.', [measured(tokens)])
}

const byCode = <Entry extends { code?: string }>(entries: Entry[]) =>
  new Map(entries.map((entry) => [entry.code, entry]))

/** What is shown of a model and takes the catalogue's tags or developers to tell. */
export function useAiModelCard(sources: { tags?: () => ModelTag[]; developers?: () => ModelDeveloper[] }) {
  const tags = computed(() => byCode(sources.tags?.() ?? []))
  const developers = computed(() => byCode(sources.developers?.() ?? []))
  const tagsOf = (links?: AiModel['tag']) => (links ?? []).flatMap(({ code }) => tags.value.get(code) ?? [])

  const getModelMetadata = (model: AiModel): ModelMetadata => ({
    provider: developers.value.get(model.developer_code)?.name ?? '',
    description: localize(model.description),
    badges: tagsOf(model.tag?.filter((link) => link.is_visible)).map((tag) => ({
      id: tag.code ?? '',
      text: localize(tag.title),
      color: tag.tag_class === 'RECOMMENDED' ? 'success' : 'primary',
      tooltip: localize(tag.tooltip),
    })),
  })

  /** The name of an icon of our own set: nothing is loaded from the address itself. */
  function getModelLogo(model: AiModel) {
    const [path] = (developers.value.get(model.developer_code)?.logo_url ?? '').split(/[?#]/)
    return /(?:^|\/)([\w-]+)\.svg$/i.exec(path)?.[1] ?? ''
  }

  function isModelMetadataMatched(model: AiModel, search: string) {
    const { provider, description } = getModelMetadata(model)
    const tagTexts = tagsOf(model.tag).flatMap((tag) => [tag.title, tag.filter_title, tag.tooltip].map(localize))
    return [model.display_name, provider, description, ...tagTexts].some((text) => matchesSearch(text, search))
  }

  return { getModelMetadata, getModelLogo, isModelMetadataMatched }
}

/**
 * When a banner is shown and what its text says. Conditions read `page("/cloud/**") && customer.payDays <= 7`; texts embed
 * the same expressions: `{{ getLowBalanceText() }}`.
 */
import { parseExpression, type Expression } from './expressions'

export interface BannerConditionContext {
  /** Path of the current page. */
  page: string
  /** Replies of the sources by name; null where there is none. */
  sources: Record<string, unknown>
  functions: Record<string, () => unknown>
}

const expressions = new Map<string, Expression | undefined>()

/** Nothing for an expression that can't be read; the console tells its author once. */
function read(source: string) {
  if (!expressions.has(source))
    try {
      expressions.set(source, parseExpression(source))
    } catch (error) {
      console.warn(`[banners] ${source}: ${(error as Error).message}`)
      expressions.set(source, undefined)
    }
  return expressions.get(source)
}

function evaluate(source: string, { page, sources, functions }: BannerConditionContext) {
  const pageMatches = (pattern: unknown) => matchRoutePattern(String(pattern), page)
  try {
    return read(source)?.evaluate({ sources, functions: { ...functions, page: pageMatches } })
  } catch (error) {
    console.warn(`[banners] ${source}:`, error)
    return undefined
  }
}

/** Without a condition a banner is always shown, with a broken one never. */
export const evaluateBannerCondition = (condition: string, context: BannerConditionContext) =>
  !condition.trim() || Boolean(evaluate(condition, context))

/** Texts and expressions in turn. A "}}" inside a quoted text doesn't end its expression. */
const splitText = (text: string) => text.split(/\{\{((?:"(?:\\.|[^"\\])*"|'(?:\\.|[^'\\])*'|[^"'])*?)\}\}/s)

/** The text with its values; null when one of them is missing. */
export function renderBannerText(text: string, context: BannerConditionContext) {
  const parts = splitText(text).map((part, index) => (index % 2 ? evaluate(part, context) : part))
  return parts.every((part) => ['string', 'number', 'boolean'].includes(typeof part)) ? parts.join('') : null
}

function collect(kind: 'sources' | 'functions', condition: string, texts: string[]) {
  const embedded = texts.flatMap((text) => splitText(text).filter((_, index) => index % 2))
  const written = [condition, ...embedded].filter((source) => source.trim())
  return [...new Set(written.flatMap((source) => [...(read(source)?.[kind] ?? [])]))]
}

/** The sources that must have answered before a banner is judged, each once. */
export const collectConditionSources = (condition: string, texts: string[]) => collect('sources', condition, texts)
/** The functions that it calls: some of them have to load what they tell. */
export const collectConditionFunctions = (condition: string, texts: string[]) => collect('functions', condition, texts)

const segmentsOf = (path: string) =>
  path
    .replace(/[?#].*/s, '')
    .split('/')
    .filter(Boolean)

/** In a pattern `*` stands for one segment of the path, `**` for any number of them, also none. */
export function matchRoutePattern(pattern: string, path: string) {
  const matches = ([first, ...others]: string[], segments: string[]): boolean => {
    if (first === undefined) return !segments.length
    if (first === '**' && (!others.length || matches(others, segments))) return true
    if (!segments.length) return false
    const left = segments.slice(1)
    return first === '**'
      ? matches([first, ...others], left)
      : ['*', segments[0]].includes(first) && matches(others, left)
  }
  return matches(segmentsOf(pattern), segmentsOf(path))
}

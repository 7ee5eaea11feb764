import { t } from '@/core/text/i18n'
import type { Check, Reason } from '@/service-definitions/siteAnalyzer.v2'
import type { CodeLanguage } from '@/uikit/code/languages'

/** Its texts are Russian; they are translated, and their placeholders filled, when they are shown. */
export type HintItem =
  | { type: 'paragraph' | 'boldParagraph' | 'html'; content: string }
  | { type: 'code'; content: string; language?: CodeLanguage }
  | { type: 'list'; content: string[]; listTitle?: string }
  | { type: 'button'; content: string; action: { url: string; queryString: string } }

export type Variables = Record<string, string | number>

export interface FactorHint {
  /** Why this very check did not pass. */
  reasons?: Partial<Record<Reason, HintItem[] | ((variables: Variables, samples: string[]) => HintItem[])>>
  /** How such a problem is fixed. No placeholders: the PDF fills none. */
  body: HintItem[]
  pdfBody?: HintItem[]
}

export interface HintContext {
  url: string
  domain: string
  sitemapUrl: string
  rankTrackerUrl: string
}

export const paragraph = (content: string): HintItem => ({ type: 'paragraph', content })
export const html = (content: string): HintItem => ({ type: 'html', content })
export const code = (content: string, language?: CodeLanguage): HintItem => ({ type: 'code', content, language })
export const list = (...content: string[]): HintItem => ({ type: 'list', content })
export const toolButton = (content: string, url: string, domain: string): HintItem => ({
  type: 'button',
  content,
  action: { url, queryString: String(new URLSearchParams({ domain })) },
})

/** For a reason that has no words of its own: whatever the check has brought along. */
function findings(variables: Variables, samples: string[]) {
  const items = [paragraph('Проверка не пройдена.')]
  if (variables.status_code) items.push(paragraph('Код ответа сервера: {status_code}'))
  if (variables.threshold) items.push(paragraph('Пороговое значение: {threshold}'))
  if (variables.sample) items.push(code('{sample}'))
  if (variables.json) items.push(code('{json}', 'javascript'))
  if (samples.length) items.push(code('{samples}'))
  return items
}

export const hint = (...body: HintItem[]): FactorHint => ({ reasons: { UNKNOWN_REASON: findings }, body })

function indented(json: string) {
  try {
    return JSON.stringify(JSON.parse(json), null, 2)
  } catch {
    return json
  }
}

export function variablesOf({ variables = [] }: Check) {
  const set: Variables = {}
  for (const { sample, json, status_code, threshold } of variables) {
    if (sample)
      Object.assign(set, {
        sample,
        sampleWordsCount: sample.length,
        sampleWordsPlural: t('слово|слова|слов', Number(sample) || 0),
        sampleCharsPlural: t('символ|символа|символов', Number(sample) || 0),
      })
    if (json) set.json = indented(json)
    if (status_code) set.status_code = status_code
    if (threshold) set.threshold = threshold
  }
  return set
}

export const samplesOf = ({ variables = [] }: Check) => variables.flatMap(({ samples }) => samples?.values ?? [])

export function reasonItems(check: Check, { reasons = {} }: Partial<FactorHint> = {}) {
  const isListed = check.reason && Object.hasOwn(reasons, check.reason)
  const items = reasons[isListed ? check.reason! : 'UNKNOWN_REASON'] ?? []
  return typeof items === 'function' ? items(variablesOf(check), samplesOf(check)) : items
}

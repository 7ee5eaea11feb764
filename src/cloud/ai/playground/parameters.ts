import type { ModelParameter } from '@/service-definitions/llmManagerPublic.v1'
import { isNumericParameterValid, rangeOf } from '../models/useAiModelCard'
import type { ChatThreadSettings } from './chats'

export type ListedParameter = ModelParameter & { name: string }
export type ParameterValues = ChatThreadSettings['parameters']

/** Whether the playground has a control for it. */
export function isListed(parameter: ModelParameter): parameter is ListedParameter {
  const { is_visible_in_playground, name, control, numeric, string } = parameter
  const spec = control === 'SELECT' ? string : (control === 'NUMBER' || control === 'SLIDER') && numeric
  return Boolean(is_visible_in_playground && name && spec)
}

/** One without a value is left out of the request: the model decides. Only a parameter without a default has none. */
export function isParameterValid({ name, numeric, string }: ListedParameter, values: ParameterValues) {
  const value = values[name]
  if (value === undefined) return true
  return numeric
    ? isNumericParameterValid(numeric, value)
    : !!string?.option?.some((option) => (option.value ?? '') === value)
}

/** The back end leaves out a default of 0 or of an empty text. */
export function standardValue(parameter: ListedParameter) {
  const { name, control, numeric, string } = parameter
  const given = numeric ? numeric.default_value : string?.default_value || undefined
  if (given !== undefined) return numeric ? Number(given) : given
  const omitted = numeric ? 0 : ''
  if (isParameterValid(parameter, { [name]: omitted })) return omitted
  // A slider can't be empty, and holds what it shows.
  return control === 'SLIDER' ? rangeOf(numeric).min : undefined
}

/** Values for these parameters and for no other: the chat's own where they are valid, else the defaults. */
export const completeValues = (parameters: ListedParameter[], values: ParameterValues): ParameterValues =>
  Object.fromEntries(
    parameters.flatMap((parameter) => {
      const { name, numeric } = parameter
      const own = numeric || values[name] !== 0 ? values[name] : '' // a text's 0 is one that came without a value
      const value = (isParameterValid(parameter, { [name]: own }) ? own : undefined) ?? standardValue(parameter)
      return value === undefined ? [] : [[name, value]]
    }),
  )

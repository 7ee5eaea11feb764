import type { ModelParameter } from '@/service-definitions/llmManagerPublic.v1'
import { isNumericParameterValid } from '../models/useAiModelCard'
import type { ChatThreadSettings } from './chats'

export type ListedParameter = ModelParameter & { name: string }
export type ParameterValues = ChatThreadSettings['parameters']

/** Whether the playground has a control for it. */
export function isListed(parameter: ModelParameter): parameter is ListedParameter {
  const { is_visible_in_playground, name, control, numeric, string } = parameter
  const spec = control === 'SELECT' ? string : (control === 'NUMBER' || control === 'SLIDER') && numeric
  return Boolean(is_visible_in_playground && name && spec)
}

export const isParameterValid = ({ name, numeric, string }: ListedParameter, values: ParameterValues) =>
  numeric
    ? isNumericParameterValid(numeric, values[name])
    : !!string?.option?.some(({ value = '' }) => value === values[name])

/** A value for each of these parameters and for no other: the chat's own where it is valid, else the default. */
export const completeValues = (parameters: ListedParameter[], values: ParameterValues): ParameterValues =>
  Object.fromEntries(
    parameters.map((parameter) => {
      const { name, control, numeric, string } = parameter
      // A slider can't be empty: without a default it shows 0, and that must be what it holds.
      const number = numeric?.default_value ?? (control === 'SLIDER' ? 0 : undefined)
      const standard = number === undefined ? (string?.default_value ?? '') : Number(number)
      return [name, isParameterValid(parameter, values) ? values[name] : standard]
    }),
  )

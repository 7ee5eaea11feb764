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
      const { name, numeric, string } = parameter
      const standard =
        numeric?.default_value === undefined ? (string?.default_value ?? '') : Number(numeric.default_value)
      return [name, isParameterValid(parameter, values) ? values[name] : standard]
    }),
  )

/** The parameters of a database server while they are edited. A state is a value: nothing changes it in place. */
import { t } from '@/core/text/i18n'
import type { DatabaseConfig, ParamConfig } from '@/service-definitions/cloudDatabase.v1'

/** Type of a managed database's parameter. */
export enum DbParameterType {
  Integer = 'Integer',
  Float = 'Float',
  String = 'String',
  Enum = 'Enum',
  Set = 'Set',
}

export type DatabaseConfigState = Required<DatabaseConfig> & {
  /** The customer has asked for all defaults, whatever stands there by now. */
  isReset?: boolean
}

export const createDatabaseConfigState = ({
  param,
  param_default,
  param_config,
}: DatabaseConfig = {}): DatabaseConfigState => ({
  param_default: { ...param_default },
  param_config: [...(param_config ?? [])],
  param: { ...(param ?? param_default) },
})

export const isDatabaseConfigDefault = ({ param, param_default }: DatabaseConfigState) =>
  Object.entries(param).every(([name, value]) => param_default[name] === value)

export const resetDatabaseConfigState = (state: DatabaseConfigState): DatabaseConfigState => ({
  ...createDatabaseConfigState({ ...state, param: undefined }),
  isReset: true,
})

export function getDatabaseParamType({ integer_value, float_value, string_value, enum_value, set_value }: ParamConfig) {
  if (integer_value) return DbParameterType.Integer
  if (float_value) return DbParameterType.Float
  if (string_value) return DbParameterType.String
  if (enum_value) return DbParameterType.Enum
  return set_value ? DbParameterType.Set : DbParameterType.String
}

export const getDatabaseParamOptions = ({ enum_value, set_value }: ParamConfig) => enum_value?.value ?? set_value?.value

/** For what was typed. All else goes out as it came: the defaults are compared as texts. */
export function normalizeParamValue(typed: string, type: DbParameterType) {
  if (type === DbParameterType.Float) return typed.replace(',', '.')
  return type === DbParameterType.Integer ? typed.replace(/\s/g, '').replace(/,+/g, ',') : typed
}

/** It stays a text: some of MySQL's defaults are beyond what a number holds. */
export function validateWholeNumber(typed: string) {
  const value = normalizeParamValue(typed, DbParameterType.Integer)
  if (!value) return t('Поле обязательно для заполнения')
  return /^-?\d+$/.test(value) || t('Допускаются только целые числа')
}

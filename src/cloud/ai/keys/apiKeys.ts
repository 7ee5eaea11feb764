import { t } from '@/core/text/i18n'
import {
  ApiKeyStatus,
  type ApiKey,
  type ApiKeySettings,
  type PeriodKind,
} from '@/service-definitions/llmManagerProtected.v1'
import { toAmount } from '../gateway'

/** Whether customers may create keys at all. */
export const KEY_CREATION_ENABLED: boolean = false
export const API_KEY_LIMIT = 25
export const KEYS_REFRESH_INTERVAL_MS = 300_000

const BUDGET_WARNING_SHARE = 0.8
const MASK_HEAD_LENGTH = 5
const MASK_TAIL_LENGTH = 6

export const keyLimitText = () => t('Достигнут лимит API-ключей. Удалите неиспользуемый ключ, чтобы создать новый.')

export const isActiveKey = (key: ApiKey) => key.status === ApiKeyStatus.API_KEY_STATUS_ACTIVE

export const settingsOf = (key: ApiKeySettings): ApiKeySettings => ({
  name: key.name ?? '',
  description: key.description ?? '',
  model_access: { model_id: key.model_access?.model_id ?? [] },
  rpm_limit: key.rpm_limit ?? 0,
  monthly_price_limit: toAmount(key.monthly_price_limit),
})

export const spendOf = (key: ApiKey, period: keyof typeof PeriodKind) =>
  toAmount(key.spendings?.find(({ period_kind }) => period_kind === period)?.amount)
export const monthSpend = (key: ApiKey) => spendOf(key, 'PERIOD_KIND_MONTH')

export function budgetState(key: ApiKey) {
  const limit = toAmount(key.monthly_price_limit)
  if (limit <= 0) return 'unlimited'
  if (monthSpend(key) >= limit) return 'exceeded'
  // 0.8 × 3 is a little more than 2.4.
  return monthSpend(key) >= BUDGET_WARNING_SHARE * limit - 1e-9 ? 'near' : 'within'
}

/** Empty for a mask of another length: it might show more of the secret than is meant. */
export const maskedSecret = ({ secret_mask: mask }: ApiKey) =>
  mask?.length === MASK_HEAD_LENGTH + MASK_TAIL_LENGTH
    ? `${mask.slice(0, MASK_HEAD_LENGTH)}********${mask.slice(MASK_HEAD_LENGTH)}`
    : ''

import { createServiceClient } from '@/core/transport/clients'
import { RefusalError } from '@/core/errors/refusals'
import { t } from '@/core/text/i18n'
import { cacheableOptions, noInvalidateOptions } from '@/core/transport/requestPresets'
import { InfoServiceHttpClient as CustomerInfoServiceHttpClient } from '@/service-definitions/customer.v1'
import { InfoServiceHttpClient } from '@/service-definitions/info.legacy'

/** The hosting account's load over the last 24 hours. */
export const loadCpLast24 = async () =>
  (await createServiceClient(InfoServiceHttpClient).getCpLast24(undefined, cacheableOptions('info-cp-last-24'))) ?? []

const refusals = () => ({
  FIELD_UPDATE_PROHIBITED: t('Email на аккаунте уже указан. Редактирование без кода подтверждения запрещено.'),
  INVALID_VALUE: { text: t('Недопустимое значение'), field: 'email' },
})

/** Gives an account without a contact address its first one. */
export async function updateEmail(email: string) {
  const service = createServiceClient(CustomerInfoServiceHttpClient)
  const { success, error } = await service.updateInfo({ email }, noInvalidateOptions())
  if (!success) throw new RefusalError(error, refusals())
}

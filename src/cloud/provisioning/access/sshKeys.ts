import { RefusalError } from '@/core/errors/refusals'
import { t } from '@/core/text/i18n'
import { createServiceClient } from '@/core/transport/clients'
import { SshKeyServiceHttpClient } from '@/service-definitions/vps.v1'
import { useVpsStore } from '../vpsStore'

const refusals = () => ({
  INVALID_NAME: t('Неправильное имя ключа'),
  INVALID_PUBLIC_KEY: t('Публичный ключ невалиден'),
  INTERNAL_ERROR: t('Внутренняя ошибка'),
  KEY_EXISTS: t('Ключ с таким отпечатком уже существует'),
})

/** Gives the key as it was stored; it is in the store's list by then. */
export function addSshKey(name: string, public_key: string) {
  const { keys } = useVpsStore().resources
  return keys.change(
    async () => {
      const { key, error } = await createServiceClient(SshKeyServiceHttpClient).add({ name, public_key })
      if (!key) throw new RefusalError(error, refusals())
      return key
    },
    { show: (all, key) => [...all.filter(({ id }) => id !== key.id), key], reload: !keys.isLoaded },
  )
}

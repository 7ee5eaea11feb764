import { attempt } from '@/core/changes/outcome'
import { accept } from '@/core/errors/refusals'
import { t } from '@/core/text/i18n'
import { createServiceClient } from '@/core/transport/clients'
import { SshKeyServiceHttpClient } from '@/service-definitions/vps.v1'
import { useVpsStore } from '../vpsStore'

const refusals = (field?: string) => ({
  INVALID_NAME: { text: t('Неправильное имя ключа'), field },
  INVALID_PUBLIC_KEY: { text: t('Публичный ключ невалиден'), field },
  INTERNAL_ERROR: { text: t('Внутренняя ошибка'), field },
  KEY_EXISTS: { text: t('Ключ с таким отпечатком уже существует'), field },
})

/** A rule: of the two files that make a key, customers easily take the wrong one, and it must not leave the device. */
export const refusePrivateKey = (text: string) =>
  !/PRIVATE KEY-|^Private-Lines:/m.test(text) || t('Это приватный ключ, его нельзя никому передавать')

/** Gives the key as it was stored; it is in the store's list by then. */
export function addSshKey(name: string, public_key: string, field?: string) {
  const { keys } = useVpsStore().resources
  const known = keys.isLoaded && keys.data.map(({ id }) => id)
  const add = () =>
    accept(createServiceClient(SshKeyServiceHttpClient).add({ name, public_key }), 'key', refusals(field))
  return keys.change(
    () =>
      attempt(add, {
        done: async () =>
          known && (await keys.readNewest()).find((key) => !known.includes(key.id) && key.name === name),
      }),
    {
      show: (all, key) => [...all.filter(({ id }) => id !== key.id), key],
      reload: !keys.isLoaded,
    },
  )
}

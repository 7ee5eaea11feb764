import { createOnce } from '@/core/changes/createOnce'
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

/** As programs for Windows save a public key (RFC 4716): the body alone tells its type. */
const ssh2Key = /BEGIN SSH2 PUBLIC KEY -+\s+(?:Comment: "?(.*?)"?\n)?(AAAA[a-z\d+/]{48})([a-z\d+/=\s]*)/i

/** Terminals and letters break a public key into lines: it is put together. Several keys stay as they are. */
export function readPublicKey(text: string) {
  if (text.match(/\sAAAA/g)?.length !== 1) return text
  const [, comment = '', start, rest = ''] = ssh2Key.exec(text) ?? []
  if (start) return `${/[\w@.-]+/.exec(atob(start))} ${start}${rest.replace(/\s/g, '')} ${comment}`.trim()
  return text
    .trim()
    .split(/\s*\n\s*/)
    .reduce((key, line) => {
      const isWhole = /^ssh-ed25519\s+\S{68}$/.test(key) // a line of 80 signs: the next one is its comment
      const isBroken = !isWhole && /\sAAAA[a-z\d+/]*$/i.test(key) && /^[a-z\d+/]+=*(\s|$)/i.test(line)
      return key + (isBroken ? '' : ' ') + line
    })
}

/** Sends a new key, once, and gives it as it was stored; it is in the store's list by then. `field`: where a refusal stands. */
export function useNewSshKey(field?: string) {
  const { keys } = useVpsStore().resources
  const service = createServiceClient(SshKeyServiceHttpClient)
  const addOnce = createOnce({
    order: () => 'SSH key',
    create: (key: { name: string; public_key: string }) => accept(service.add(key), 'key', refusals(field)),
    find: async ({ name }) => (await keys.readNewest()).filter((key) => key.name === name),
  })
  return (name: string, public_key: string) =>
    keys.change(() => addOnce({ name, public_key }), {
      show: (all, key) => [...all.filter(({ id }) => id !== key.id), key],
      reload: !keys.isLoaded,
    })
}

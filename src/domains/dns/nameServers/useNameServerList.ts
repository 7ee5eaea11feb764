import { computed, nextTick, ref } from 'vue'
import { t } from '@/core/text/i18n'
import { readHost } from '@/uikit/fields/typed'
import { isSubdomainOf } from '@/uikit/fields/validators'
import { toDomainKey } from '../../domainRules'

export const MIN_NS_COUNT = 2
export const MAX_NS_COUNT = 13

export interface NameServerEntry {
  uid: number
  server: string
  ip: string
}

/**
 * The list that `NameServersDialog` shows; it belongs to whoever opens that dialog.
 *
 *     const servers = useNameServerList(() => fqdn, PROVIDER_NAME_SERVERS.map((server) => ({ server })))
 *     dialog.open(NameServersDialog, () => ({ domain: name, ...servers.dialogProps(), onSave, onResetNs }))
 */
export function useNameServerList(domain: () => string, initial: { server: string; ip?: string }[]) {
  const entries = ref<NameServerEntry[]>([])
  const errors = ref<Record<number, string>>({})
  const fields = new Map<number, { focus(): void }>()
  let lastUid = 0
  const newEntry = ({ server = '', ip = '' } = {}) => ({ uid: lastUid++, server, ip })

  function set(servers: typeof initial) {
    entries.value = servers.map(newEntry)
    while (entries.value.length < MIN_NS_COUNT) entries.value.push(newEntry())
    errors.value = {}
  }
  set(initial)

  /** A server inside the domain itself can't be found without its address. */
  const needsAddress = ({ server }: NameServerEntry) =>
    isSubdomainOf(toDomainKey(readHost(server)), toDomainKey(domain()))
  const filled = computed(() =>
    entries.value.filter(({ server }) => server).map((entry) => ({ ...entry, server: readHost(entry.server) })),
  )

  async function add() {
    if (filled.value.length === entries.value.length && entries.value.length < MAX_NS_COUNT)
      entries.value.push(newEntry())
    await nextTick()
    const empty = entries.value.find(({ server }) => !server)
    if (empty) fields.get(empty.uid)?.focus()
  }

  /** Whether there are enough different servers; if not, the fields say so. */
  function check({ isDelegationRequired = true } = {}) {
    const names = filled.value.map(({ server }) => toDomainKey(server))
    errors.value = {}
    if (new Set(names).size >= MIN_NS_COUNT || (!names.length && !isDelegationRequired)) return true
    const message = isDelegationRequired
      ? t('Необходимо заполнить 2 или более уникальных NS-сервера')
      : t('Необходимо заполнить 2 или более уникальных NS-сервера или оставить все поля пустыми')
    const marked = names.length > 1 ? filled.value.slice(1) : [entries.value.find(({ server }) => !server)!]
    errors.value = Object.fromEntries(marked.map(({ uid }) => [uid, message]))
    return false
  }

  const dialogProps = () => ({
    nsList: entries.value,
    errors: errors.value,
    isNsIpInputsActive: Object.fromEntries(entries.value.map((entry) => [entry.uid, needsAddress(entry)])),
    onAddNs: add,
    onRemoveNs: ({ uid }: NameServerEntry) => (entries.value = entries.value.filter((entry) => entry.uid !== uid)),
    onSetNsInputRef: ({ uid, el }: { uid: number; el: { focus(): void } }) => fields.set(uid, el),
    onNsServerInput(entry: NameServerEntry) {
      errors.value = {}
      if (!needsAddress(entry)) entry.ip = ''
    },
  })

  /** Once `check` has passed: an emptied field is a removed server. */
  const dropEmpty = () => filled.value.length && (entries.value = filled.value)

  return { filled, set, check, dropEmpty, needsAddress, dialogProps }
}

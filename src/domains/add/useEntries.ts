import { computed, reactive, shallowRef, watch } from 'vue'
import { t } from '@/core/text/i18n'
import { DomainLinkError } from '@/service-definitions/domains.legacy'
import { useCustomerStore } from '@/session/customer'
import { toDomainKey, toShownName } from '../domainRules'
import { useDomainStore } from '../domainStore'
import { getDomainLinkErrorText } from '../refusals'
import { accountNames, canBeAdded } from './names'

const maxEntries = 100

/** The names in the add form, and what is wrong with each. */
export function useEntries() {
  const { customer } = useCustomerStore()
  const store = useDomainStore()

  const zones = computed(() => store.addZones.map(({ zone }) => toShownName(zone)))
  const ownNames = computed(() => accountNames(store.domains))
  const parents = computed(() => new Set([...zones.value, ...ownNames.value]))

  const names = shallowRef<string[]>([])
  /** The back end's codes by name in ASCII. One is forgotten when its name leaves the list. */
  const refusals = shallowRef(new Map<string, number>())
  watch(names, () => {
    const left = new Set(names.value.map(toDomainKey))
    refusals.value = new Map([...refusals.value].filter(([fqdn]) => left.has(fqdn)))
  })

  const inQueue = () => t('Добавление поддоменов недоступно, аккаунт в очереди на восстановление')
  const isRestrictedSubdomain = (name: string) =>
    !customer.hasFullPanelAccess() && store.domains.some(({ fqdn }) => toDomainKey(name).endsWith(`.${fqdn}`))

  function errorOf(name: string) {
    const code = refusals.value.get(toDomainKey(name))
    // Two codes have a dialog in place of a text, after which the name may be sent again.
    const text = code === undefined ? undefined : getDomainLinkErrorText(code)
    if (typeof text === 'string') return text
    if (isRestrictedSubdomain(name)) return inQueue()
    return canBeAdded(name, parents.value) ? '' : t('не может быть добавлен')
  }
  const errors = computed(
    () => new Map(names.value.map((name) => [name, errorOf(name)] as const).filter(([, error]) => error)),
  )
  const isOverLimit = computed(() => [...refusals.value.values()].includes(DomainLinkError.NumberLimit))

  function validate() {
    if (!names.value.length) return t('Поле обязательно для заполнения')
    // Each has its message already. What was refused goes out again: there may be room now.
    if (!names.value.some((name) => canBeAdded(name, parents.value))) return false
    if (names.value.some(isRestrictedSubdomain)) return inQueue()
    return names.value.length <= maxEntries || t('Одновременно можно добавить не более 100 доменов и поддоменов')
  }

  /** Takes in a reply. Refused names stay, and so do those entered while it was on its way. */
  function settle(sent: string[], added: string[], refused: Map<string, number>) {
    const gone = new Set(refused.size ? added : sent.map(toDomainKey))
    refusals.value = refused
    names.value = names.value.filter((name) => !gone.has(toDomainKey(name)))
  }

  return reactive({ names, zones, ownNames, errors, isOverLimit, validate, settle })
}

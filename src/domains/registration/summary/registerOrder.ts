import { outcomeOf } from '@/core/changes/outcome'
import { isUnanswered } from '@/core/errors/lostReply'
import { accept } from '@/core/errors/refusals'
import { t } from '@/core/text/i18n'
import { createServiceClient } from '@/core/transport/clients'
import {
  RegistrationServiceHttpClient,
  type NsServer,
  type RegisterRequest,
} from '@/service-definitions/domainRegistrar.v1'
import { PROVIDER_NAME_SERVERS } from '../../dns/templates'
import type { Domain } from '../../domainModel'
import { toDomainKey } from '../../domainRules'
import { useDomainStore } from '../../domainStore'
import { activeGift, type RegisterDomain } from '../registerDomain'
import type { Binding } from './bindings'

export const defaultNameServers = (): NsServer[] => PROVIDER_NAME_SERVERS.map((server) => ({ server, ip: '' }))

/** A saved person; or, where the state's portal will name him, the ways to reach him. */
export type Registrant = { privatePerson: boolean } & ({ personId: string } | { phones: string[]; emails: string[] })

/** What the customer has set on the last page. */
export interface OrderOptions {
  servers: NsServer[]
  binding: string
  ssl: boolean
  autoRenew: boolean
}

type Choices = Registrant & {
  /** None: the domain is not delegated. */
  servers: NsServer[]
  binding: Binding
  ssl: boolean
  autoRenew: boolean
}

export function buildRegisterRequest(domain: RegisterDomain, choices: Choices): RegisterRequest {
  const gift = activeGift(domain)
  const servers = choices.servers.map(({ server, ip }) => ({ server: toDomainKey(server), ip }))
  const isSaved = 'personId' in choices
  const filled = <Key>(key: Key, values: string[]) => values.filter(Boolean).map((value) => ({ key, value }))
  const contacts = isSaved
    ? []
    : [...filled('contact_phone' as const, choices.phones), ...filled('contact_email' as const, choices.emails)]
  return {
    fqdn: toDomainKey(domain.fqdn),
    period: domain.period,
    ...(isSaved && { person_id: choices.personId }),
    private_person: Boolean(domain.zone?.private_person) && choices.privatePerson,
    ...((servers.length > 0 || !isSaved) && { ns_server: servers }),
    options: {
      ssl: choices.ssl,
      auto_renew: choices.autoRenew,
      parameters: [...filled('promoDomain' as const, [toDomainKey(gift)]), ...contacts],
      ...choices.binding.options,
    },
  }
}

async function send(request: RegisterRequest) {
  const registration = createServiceClient(RegistrationServiceHttpClient).register(request)
  const order = await accept(registration, 'order', {
    ALREADY_REGISTERED: t('Такой домен уже зарегистрирован.'),
    INVALID_PERIOD: t('Некорректный период регистрации домена.'),
    INVALID_PERSON: t('Некорректная персона.'),
    INVALID_DOMAIN: t('Некорректный домен.'),
    INVALID_SITE: t('Не удалось создать сайт.'),
    INVALID_NS: t('Некорректные параметры NS.'),
    ORDER_EXISTS: t('Домен уже зарегистрирован.'),
    STOPLIST_DOMAIN: t('Домен находится в черном списке и недоступен для регистрации.'),
    ANOTHER_DOMAIN_OWNER: t('Домен уже добавлен на другом аккаунте.'),
    PREMIUM_DOMAIN: t('Премиум домен. Для регистрации и уточнения стоимости обратитесь в службу поддержки.'),
    RESERVED_DOMAIN: t('Домен зарезервирован реестром. Регистрация невозможна.'),
    SITE_OUT_OF_LIMIT: t('Достигнут лимит доменов на аккаунте. Для снятия лимита обратитесь в службу поддержки.'),
    MIN_NS_COUNT: t('Вы указали меньше допустимого количества DNS-серверов'),
    MAX_NS_COUNT: t('Вы указали больше допустимого количества DNS-серверов'),
  })
  return order.token
}

/**
 * For one form: `place` gives the token of a confirmation that the order waits for. When the reply is lost, the list tells
 * whether it went through. If that can't be read either, the next attempt looks again before it orders.
 */
export function useRegistration() {
  const store = useDomainStore()
  let unanswered: { before: Domain | undefined } | undefined

  /** The order that had no answer, if it was made. */
  async function findPlaced(fqdn: string) {
    if (!unanswered) return undefined
    await store.domainList.load().catch((error: unknown) => {
      // Called off: the customer has left, and what follows would be ordered on the next one's account.
      if (outcomeOf(error) === 'left') throw error
    })
    const { before } = unanswered
    const now = store.getDomainByFqdn(fqdn)
    const hasNewOrder = now?.register_order_id && now.register_order_id !== before?.register_order_id
    return hasNewOrder || (now?.is_our && !before?.is_our) ? { token: now?.access_token } : undefined
  }

  async function order(request: RegisterRequest) {
    const before = unanswered ? unanswered.before : store.getDomainByFqdn(request.fqdn)
    try {
      return { token: await store.domainList.change(() => send(request)) }
    } catch (error) {
      if (outcomeOf(error) === 'left') throw error
      if (isUnanswered(error)) unanswered = { before }
      const placed = await findPlaced(request.fqdn)
      if (!placed) throw error
      return placed
    }
  }

  async function place(request: RegisterRequest) {
    const { token } = (await findPlaced(request.fqdn)) ?? (await order(request))
    void store.personControlList.refresh()
    return token
  }

  return { place, findPlaced }
}

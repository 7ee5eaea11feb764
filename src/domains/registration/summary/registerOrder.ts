/*
 * Turns the choices of the last page into a register request and sends it so that a lost reply
 * doesn't lead to a second order. `buildRegisterRequest` only assembles data; `useRegistration`
 * sends the result through `createOnce`, inside a change of the domain list. That list is also
 * where an order with an unknown outcome is looked for. A refusal by the registrar is given its
 * text in `register`.
 */
import { createOnce } from '@/core/changes/createOnce'
import { accept } from '@/core/errors/refusals'
import { t } from '@/core/text/i18n'
import { createServiceClient } from '@/core/transport/clients'
import {
  RegistrationServiceHttpClient,
  type NsServer,
  type RegisterRequest,
} from '@/service-definitions/domainRegistrar.v1'
import { PROVIDER_NAME_SERVERS } from '../../dns/templates'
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

/**
 * Unlike in `OrderOptions`, the binding here is the whole object, because its `options` go into
 * the request.
 */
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
  // Tells the two forms of `Registrant` apart: a saved person is sent by id, otherwise the phones
  // and e-mails go along as parameters.
  const isSaved = 'personId' in choices
  // Empty values give no parameter, so phones `['', '+7']` become one `contact_phone`.
  const filled = <Key>(key: Key, values: string[]) => values.filter(Boolean).map((value) => ({ key, value }))
  const contacts = isSaved
    ? []
    : [...filled('contact_phone' as const, choices.phones), ...filled('contact_email' as const, choices.emails)]
  return {
    fqdn: toDomainKey(domain.fqdn),
    period: domain.period,
    ...(isSaved && { person_id: choices.personId }),
    private_person: Boolean(domain.zone?.private_person) && choices.privatePerson,
    ns_server: servers,
    options: {
      ssl: choices.ssl,
      auto_renew: choices.autoRenew,
      parameters: [...filled('promoDomain' as const, [toDomainKey(gift)]), ...contacts],
      ...choices.binding.options,
    },
  }
}

async function register(request: RegisterRequest) {
  const registration = createServiceClient(RegistrationServiceHttpClient).register(request)
  return accept(registration, 'order', {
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
}

/** For one form: gives the order, whose token is that of a confirmation that it waits for. */
export function useRegistration() {
  const { domainList, personControlList } = useDomainStore()
  // Made once per form, outside the returned function, so that a second attempt meets the same
  // `createOnce` as the first. `find` compares `fqdn` exactly, which relies on the request holding
  // the name in the form that the list uses. The id combines the order's number with `is_our`: an
  // annulled order 5 and a new order 7 for the same name thus stay different entries. Domains with
  // neither of the two are no trace of an order.
  const order = createOnce({
    order: ({ fqdn }) => `domain ${fqdn}`,
    create: async (request: RegisterRequest) => ({ id: '', token: (await register(request)).token }),
    find: async ({ fqdn }) =>
      (await domainList.readNewest())
        .filter((domain) => domain.fqdn === fqdn && (domain.register_order_id || domain.is_our))
        .map((domain) => ({ id: `${domain.register_order_id} ${domain.is_our}`, token: domain.access_token })),
  })
  return async (request: RegisterRequest) => {
    const { token } = await domainList.change(() => order(request))
    // Not awaited: the token is returned without waiting for this list. It isn't reached when the
    // order fails.
    void personControlList.refresh()
    return token
  }
}

/** What the administrators' screens send. */
import { createOnce } from '@/core/changes/createOnce'
import { editOf } from '@/core/changes/edits'
import { attempt } from '@/core/changes/outcome'
import { AppError } from '@/core/errors/errors'
import { accept, RefusalError, unlessRefused } from '@/core/errors/refusals'
import { t } from '@/core/text/i18n'
import { createServiceClient } from '@/core/transport/clients'
import type { DomainPerson, PersonControl } from '@/service-definitions/domainPersons'
import { LegacyDomainsClient } from '@/service-definitions/domains.legacy'
import {
  AdministratorServiceHttpClient,
  type ChangeAdministratorOrder,
  type MakeChangeOrderRequest,
} from '@/service-definitions/vinta.v1'
import { readPhone } from '@/uikit/fields/typed'
import { toDomainKey } from '../domainRules'
import { useDomainStore } from '../domainStore'
import {
  buildChangeOrderPayload,
  buildPersonContactsUpdatePayload,
  buildPersonValidationPayload,
} from '../persons/payloads'
import { commonContacts, differingLists, filledContacts, withOneRowAtLeast } from './record/contacts'
import { buildOlderChangeOrderPayload, buildOlderValidationPayload } from './record/olderPayloads'
import { readOlderProblems, readStructuredProblems } from './record/problems'

/**
 * Only the lists that the customer has edited: any other would overwrite what differs between the domains. An address or
 * phone that another device has added or removed since stays so.
 */
export function saveContacts(typed: DomainPerson, controls: PersonControl[]) {
  const { personControlList } = useDomainStore()
  const personsOf = (records: PersonControl[]) => records.map(({ person }) => person)
  const shown = commonContacts(personsOf(controls))
  const filled = filledContacts(typed)
  const differed = differingLists(personsOf(controls))
  // A list that differs starts empty, and is left alone when it is emptied again.
  const edited = differingLists([shown, filled]).filter((list) => filled[list].length || !differed.includes(list))
  const edit = editOf(shown, filled)
  const isMeant = ({ fqdn }: PersonControl) => controls.some((control) => control.fqdn === fqdn)

  return personControlList.edit(async (newest) => {
    const hasLeft = ({ fqdn, person }: PersonControl) =>
      newest.some((control) => control.fqdn === fqdn && control.person.id !== person.id)
    if (controls.some(hasLeft)) throw new AppError(t('Администратор домена сменился. Откройте его данные заново'))
    const records = newest.some(isMeant) ? newest.filter(isMeant) : controls
    const persons = personsOf(records)
    // Where the domains' lists differ, the form began with an empty one: what was typed replaces them all.
    const apart = [...differed, ...differingLists(persons)]
    const base = { ...commonContacts(persons), ...Object.fromEntries(apart.map((list) => [list, shown[list]])) }
    // A form's body has no way to say "an empty list".
    const person = withOneRowAtLeast(edit(base))
    const request = buildPersonContactsUpdatePayload({ fqdn: '', person }, records, edited)
    const sent = createServiceClient(LegacyDomainsClient).updatePersonControl(request)
    await unlessRefused(
      sent.then((reply) => ({ error: reply?.errors?.length === 0 ? undefined : reply?.errors })),
      (errors = []) => {
        const lacksEmail = Object.values(errors).some(
          ({ type, code, message }) =>
            type === 'INVALID_DATA' && Number(code) === 100 && JSON.stringify(message ?? '').includes('security_email'),
        )
        return new RefusalError(lacksEmail ? 'NO_EMAIL' : undefined, {
          NO_EMAIL: t('Изменить данные невозможно, т.к. у одного из доменов отсутствует email администратора'),
        })
      },
    )
  })
}

const toControl = (person: DomainPerson): PersonControl => ({
  fqdn: '',
  person: {
    ...person,
    ...filledContacts(person),
    ...(person.sms_security_phone && {
      sms_security_phone: { ...person.sms_security_phone, number: readPhone(person.sms_security_phone.number) },
    }),
  },
})

/** Undefined when the registrar accepts the data. */
export async function checkAdministrator(person: DomainPerson, fqdn: string, isStructured: boolean) {
  const build = isStructured ? buildPersonValidationPayload : buildOlderValidationPayload
  const reply = await createServiceClient(LegacyDomainsClient).validatePersonControl(build(toControl(person), fqdn))
  const problems = reply?.person_attributes
  return problems && (isStructured ? readStructuredProblems : readOlderProblems)(problems)
}

/** For the refusals that no second attempt would get past. */
export function whyNoOrder(code: string) {
  const cooldown = (days: number) => t('Сменить администратора можно не чаще одного раза в {0} дней.', [days])
  const reasons: Partial<Record<string, string>> = {
    DOMAIN_PERSONS_ARE_DIFFERENT: t('У этих доменов разные администраторы. Создайте для каждого свою заявку'),
    ACTIVE_ORDER_ALREADY_EXISTS: t('Заявка на смену администратора уже создана'),
    ADMIN_CHANGE_COOLDOWN_ACTIVE: cooldown(30),
    ADMIN_CHANGE_COOLDOWN_ACTIVE_FOR_SU: cooldown(60),
  }
  return reasons[code]
}

const orderRefusal = (code = 'INTERNAL_ERROR') =>
  new RefusalError(code, { [code]: { text: t('Ошибка создания заявки'), advice: whyNoOrder(code) } })

export const changeOrderOf = (person: DomainPerson, fqdns: string[], isStructured: boolean) =>
  (isStructured ? buildChangeOrderPayload : buildOlderChangeOrderPayload)(toControl(person), fqdns)

/** For one form: sends its order. */
export function useChangeOrder() {
  const { changeOrderList } = useDomainStore()
  const makeOrder = createOnce({
    order: ({ fqdn }) => `administrator ${fqdn}`,
    async create(request: MakeChangeOrderRequest): Promise<ChangeAdministratorOrder> {
      const sent = createServiceClient(AdministratorServiceHttpClient).makeChangeOrder(request)
      const order = await accept(accept(sent, 'success', orderRefusal), 'change_administrator_order', () =>
        orderRefusal(),
      )
      return { ...order, fqdn: (order.fqdn ?? []).map(toDomainKey) }
    },
    find: async (request) => (await changeOrderList.readNewest()).filter(({ fqdn }) => fqdn.includes(request.fqdn[0]!)),
  })
  return (request: MakeChangeOrderRequest) =>
    changeOrderList.change(() => makeOrder(request), {
      show: (orders, order) => [...orders.filter(({ id }) => id !== order.id), order],
    })
}

export function dropOrder({ id }: ChangeAdministratorOrder) {
  const { changeOrderList } = useDomainStore()
  const isDropped = async () => (await changeOrderList.lookUp()).every((order) => order.id !== id || order.canceled)
  const send = () => accept(createServiceClient(AdministratorServiceHttpClient).cancelChangeOrder({ id }), 'success')
  return changeOrderList.change(() => attempt(send, { done: isDropped }), {
    show: (orders) => orders.filter((order) => order.id !== id),
  })
}

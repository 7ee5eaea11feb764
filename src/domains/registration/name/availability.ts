/** What the back end says about a name before anybody's data are asked for. */
import { AppError } from '@/core/errors/errors'
import { panelCode, unlessRefused } from '@/core/errors/refusals'
import { t } from '@/core/text/i18n'
import { createServiceClient } from '@/core/transport/clients'
import { PersonServiceHttpClient, type PersonType } from '@/service-definitions/domainRegistrar.v1'
import { LegacyDomainsClient } from '@/service-definitions/domains.legacy'
import { isNationalZone, toDomainKey } from '../../domainRules'
import { giftTerms, splitFqdn } from '../registerDomain'

export async function loadAvailability(fqdn: string, period: number) {
  const { name, zone } = splitFqdn(fqdn)
  const unavailable = () =>
    new AppError(t('Внимание в данный момент регистрация невозможна, повторите попытку через 5 минут'))
  const request = createServiceClient(LegacyDomainsClient).isRegisterAvailable({
    fqdn: name,
    period,
    zone: toDomainKey(zone),
  })
  return unlessRefused(request.catch(panelCode(unavailable)), unavailable)
}
type Availability = Awaited<ReturnType<typeof loadAvailability>>

const isOnAnotherAccount = (reply: Availability) => reply.in_system && !reply.on_this_account

export function findNameObstacle(reply: Availability, zone: string) {
  const isOrderedHere = reply.in_system && reply.on_this_account && reply.orderExists
  if (isNationalZone(zone) ? isOrderedHere : isOnAnotherAccount(reply)) return t('такой домен уже есть в системе')
  if (reply.orderExists) return t('заявка на регистрацию домена уже существует')
  if (reply.inStopList) return t('домен находится в черном списке')
  if (reply.invalidIdn) return t('зона не поддерживает указанное имя домена')
  if (reply.is_registered) return t('такой домен уже зарегистрирован')
  if (reply.premium) return t('Премиум домен. Для регистрации и уточнения стоимости обратитесь в службу поддержки.')
  if (reply.reserved) return t('Домен зарезервирован реестром. Регистрация невозможна.')
}

function giftReason(reply: Availability) {
  if (reply.orderExists || reply.is_registered) return t('Домен уже занят')
  if (reply.inStopList) return t('Домен находится в черном списке')
  if (reply.premium) return t('В рамках акции регистрация премиум доменов недоступна')
  if (isOnAnotherAccount(reply)) return t('Такой домен уже есть в системе')
  if (reply.reserved) return t('Домен зарезервирован реестром')
}

export function findGiftObstacle(reply: Availability) {
  const reason = giftReason(reply)
  return reason && `${reason}. ${t('Выберите другой домен в зоне .{0}', [giftTerms.targetZone.toUpperCase()])}`
}

export async function loadRequiredFields(name: string) {
  const load = async (type: PersonType) =>
    (await createServiceClient(PersonServiceHttpClient).getRequiredFields({ type, fqdn: toDomainKey(name) }))
      .field_specification ?? []
  const [requiredFieldsPerson, requiredFieldsLegal] = await Promise.all([load('PERSON'), load('LEGAL')])
  return { requiredFieldsPerson, requiredFieldsLegal }
}

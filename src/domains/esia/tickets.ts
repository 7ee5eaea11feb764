/** Tickets about a confirmation. The support page completes each line "label - " that has no value from the operation. */
import { t } from '@/core/text/i18n'
import type { OrgInfo } from '@/service-definitions/esiaProtected'
import { ticket } from '../ticket'
import { buildAdministratorFields, buildGosuslugiFields, type Field } from './fields'
import type { SignIn } from './flow/esiaStore'

interface About {
  isPhysical: boolean
  org?: OrgInfo
}
export type TicketText = (about: About) => string

const lines = (fields: Field[]) => fields.map(({ label, value }) => `${label} - ${value}`)
const opening = () => [
  t('Здравствуйте.'),
  '',
  t(
    'Не получилось пройти подтверждение через Госуслуги — данные из моей учётной записи Госуслуг не совпали с данными администратора в реестре Zorun.',
  ),
]
/** Without values: the text travels in an address, and the browser's history keeps addresses. */
const personLines = () => [
  t('Данные из Госуслуг:'),
  ...lines(buildGosuslugiFields(undefined)),
  '',
  t(
    'Прикладываю фотографии главного разворота паспорта (страницы 2–3) и страницы со сведениями о ранее выданных паспортах (страница 19).',
  ),
]
const orgLines = (org_info?: OrgInfo) => [t('Актуальные данные:'), ...lines(buildAdministratorFields({ org_info })), '']

const buildEsiaSupportText: TicketText = ({ isPhysical, org }) =>
  [
    ...opening(),
    ...(isPhysical ? personLines() : [...orgLines(org), t('Прошу подсказать, как актуализировать данные')]),
  ].join('\n')

export const bindSupportText: TicketText = ({ isPhysical }) =>
  (isPhysical
    ? [
        t('Здравствуйте!'),
        t(
          'Не получилось пройти подтверждение через Госуслуги — данные из моей учётной записи не совпали с данными администратора в реестре Zorun. Прошу скорректировать данные текущего администратора.',
        ),
        '',
        ...personLines(),
      ]
    : [...opening(), '', ...orgLines(), t('Прошу подсказать, как актуализировать данные.')]
  ).join('\n')

interface Request {
  subject: string
  text?: TicketText
  about: About
  token: string
  signIn?: SignIn
}

export function supportLink({ subject, text = buildEsiaSupportText, about, token, signIn }: Request) {
  const operation = { esiaToken: token, esiaCode: signIn?.code ?? '', esiaState: signIn?.state ?? '' }
  const parameters = Object.entries(operation).map(([name, value]) => `${name}=${encodeURIComponent(value)}`)
  return [ticket(subject, text(about)), 'hideBackButton=true', ...parameters].join('&')
}

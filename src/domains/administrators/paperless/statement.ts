/** The statement by which a person may hand his domains over by SMS from then on. */
import { dayMs } from '@/core/constants'
import { formatDate } from '@/core/text/dates'
import { t } from '@/core/text/i18n'
import { PersonField } from '@/service-definitions/registrantFields'
import type { PaperlessOrderRequest } from '@/service-definitions/vinta.v1'
import { readPhone } from '@/uikit/fields/typed'
import { useValidators } from '@/uikit/fields/validators'
import type { DescribedField } from '../../persons/fields/personFields'
import { validateLength, validateLetters } from '../../persons/fields/rules'
import type { PersonForm } from '../../persons/personForm'

export function statementOf({ fields }: PersonForm, uid: string): PaperlessOrderRequest {
  const value = (name: string) => fields[name] ?? ''
  return {
    uid,
    name: value(PersonField.LOCAL_NAME),
    birthday: value(PersonField.RUSSIAN_BIRTHDAY),
    phone: readPhone(value(PersonField.SECURITY_VOICE)),
    identity_document_serial: value(PersonField.RUSSIAN_ID_NUMBER),
    identity_document_data: {
      identity_document_issued_date: value(PersonField.RUSSIAN_ID_ISSUED_DATE),
      identity_document_issued_by: value(PersonField.RUSSIAN_ID_ISSUED_BY),
    },
  }
}

const dayOf = (date: Date | string) => formatDate(date, 'yyyy-MM-dd')
export function validateDay(text: string) {
  const tomorrow = dayOf(new Date(Date.now() + dayMs))
  const isSound = dayOf(text) === text && text >= '1900-01-01' && text <= tomorrow
  return isSound || t('Введите дату в формате 2000-01-01')
}
const validatePhone = (text: string) =>
  /^\+\d{6,15}$/.test(readPhone(text)) || t('Введите номер в формате +79991234567')

export function statementFields(): DescribedField[] {
  const { validateRequired, validateMaxLength } = useValidators()
  const day = { rules: [validateDay], isShort: true }
  return [
    {
      name: PersonField.LOCAL_NAME,
      label: t('ФИО'),
      placeholder: t('Иванов Иван Иванович'),
      rules: [validateRequired, validateLength, validateLetters],
    },
    {
      name: PersonField.RUSSIAN_ID_NUMBER,
      label: t('Серия и номер паспорта'),
      placeholder: '1111 111111',
      rules: [validateRequired, validateMaxLength(13)],
      isShort: true,
    },
    { ...day, name: PersonField.RUSSIAN_ID_ISSUED_DATE, label: t('Дата выдачи паспорта'), placeholder: '2022-12-06' },
    {
      name: PersonField.RUSSIAN_ID_ISSUED_BY,
      label: t('Кем выдан документ'),
      placeholder: t('ТП 29 УФМС России по Санкт-Петербургу'),
      rules: [validateRequired],
    },
    { ...day, name: PersonField.RUSSIAN_BIRTHDAY, label: t('Дата рождения'), placeholder: '1986-12-06' },
    {
      name: PersonField.SECURITY_VOICE,
      label: t('Телефон администратора'),
      placeholder: '+79999999999',
      rules: [validateRequired, validatePhone],
      isShort: true,
    },
  ]
}

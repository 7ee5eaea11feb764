import { expect, test } from 'vitest'
import { sampleAddress, validatePostAddress, validatePostcode, validateRecipientName } from './recipientRules'

test.each([
  [validateRecipientName, 'Семёнов Пётр', true],
  [validateRecipientName, 'Семёнов П Ильич', 'ФИО владельца должно содержать не менее двух слов.'],
  [validateRecipientName, 'John Smith', 'Строка может содержать только русские буквы.'],
  [validatePostcode, '190000', true],
  [validatePostcode, '19a', 'Допускаются только цифры Почтовый индекс должен состоять из 6 цифр'],
  [validatePostAddress, sampleAddress.toLowerCase(), true],
  [validatePostAddress, 'Тверь, Мира, 1', 'Почтовый адрес не может быть короче 15 символов'],
  [validatePostAddress, 'Орёл, ул. Мира, д. 1', `Почтовый адрес должен соответствовать формату: ${sampleAddress}`],
])('the recipient, case %#', (rule, value, verdict) => expect(rule(value)).toBe(verdict))

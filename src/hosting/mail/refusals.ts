/** The service's refusals in words. */
import type { RefusalTable } from '@/core/errors/refusals'
import { t } from '@/core/text/i18n'
import type {
  CheckImapLoginErrorCode,
  CreateForwardErrorCode,
  CreateImapTaskErrorCode,
  CreateMailboxErrorCode,
  SetDomainDefaultMailboxErrorCode,
} from '@/service-definitions/mailProtected.v1'

export const domainMailRefusals = (): RefusalTable<SetDomainDefaultMailboxErrorCode> => ({
  MAILBOX_NOT_FOUND: t('Такой почтовый ящик не зарегистрирован'),
  EMAIL_INVALID: t('Некорректный формат email-адреса'),
  NOT_CURRENT_DOMAIN: t('Почтой домена может быть только ящик этого домена'),
  FORWARD_ENABLED: t('У этого ящика включено перенаправление. Выключите его или выберите другой ящик.'),
})

export const mailboxRefusals = (): RefusalTable<CreateMailboxErrorCode | 'DOMAIN_NOT_FOUND'> => ({
  MAILBOX_ALREADY_EXISTS: { text: t('Почтовый ящик с таким именем уже существует.'), field: 'name' },
  INVALID_MAILBOX_NAME: { text: t('Недопустимое имя почтового ящика'), field: 'name' },
  LIMIT_EXCEEDED: t('Создано максимальное количество почтовых ящиков'),
  DOMAIN_NOT_FOUND: t('Такой домен не зарегистрирован'),
  PASSWORD_TOO_WEAK: {
    text: t('Пароль слишком простой. Придумайте другой или нажмите «Сгенерировать пароль».'),
    field: 'password',
  },
  PASSWORD_ALREADY_USED: { text: t('Этот пароль уже использовался. Придумайте новый.'), field: 'password' },
  PASSWORD_TOO_LONG: { text: t('Пароль должен быть не длиннее 64 символов'), field: 'password' },
  PASSWORD_CONTAINS_FQDN_OR_MAILBOX: { text: t('Пароль не должен содержать имя ящика или домена'), field: 'password' },
})

export const forwardRefusals = (): RefusalTable<CreateForwardErrorCode> => ({
  INVALID_EMAIL: { text: t('Некорректный формат email-адреса'), field: 'address' },
  FORWARD_ALREADY_EXISTS: { text: t('Почтовый ящик с таким именем уже существует.'), field: 'address' },
  FORWARD_LIMIT_EXCEEDED: t('Не удалось добавить адрес. Добавлено максимальное количество адресов.'),
})

export const imapRefusals = (): RefusalTable<CheckImapLoginErrorCode | CreateImapTaskErrorCode> => ({
  IMAP_CONNECTION_FAILED: { text: t('Неверно указан сервер'), field: 'imap' },
  IMAP_AUTH_FAILED: { text: t('Неверный логин или пароль'), field: 'password' },
  INVALID_DESTINATION_PASSWORD: { text: t('Неверный пароль'), field: 'passwordSelf' },
  SAME_MAILBOX_SYNC: t('Синхронизация с указанным ящиком невозможна'),
  TASK_ALREADY_EXISTS: t('Такое задание уже присутствует в списке'),
})

/** After the check, a connection that fails may as well be the one to the own mailbox. */
export const checkedImapRefusals = () => ({ ...imapRefusals(), IMAP_CONNECTION_FAILED: undefined })

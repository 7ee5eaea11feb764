import { AppError } from '@/core/errors/errors'
import { t } from '@/core/text/i18n'
import type { CreateTaskRefusal, DomainFault } from '@/service-definitions/sitemove.v1'

const codes = {
  _: 'UNKNOWN',
  CONNECTION_ERROR: 'CONNECTION_ERROR',
  DOMAIN_IN_PROCESS: 'TASK_ALREADY_EXIST',
  DOMAIN_BUSY: 'DOMAIN_ALREADY_EXIST',
  DOMAIN_BLACKLISTED: 'BLACKLIST_DOMAIN',
  DOMAIN_INVALID: 'FORBIDDEN_DOMAIN',
  ZORUN_FTP_ACCOUNT: 'ZORUN_FTP_ACCOUNT',
  OWN_FTP_ACCOUNT: 'OWN_FTP_ACCOUNT',
  DOMAIN_LIMIT_EXCEEDED: 'DOMAINS_LIMIT_REACHED',
} as const
export type SitemoveErrorCode = (typeof codes)[keyof typeof codes]

/** Unlike a RefusalError it may concern several fields at once. */
export class CreateSitemoveTaskError extends AppError {
  override name = 'CreateSitemoveTaskError'
  declare readonly code: SitemoveErrorCode
  readonly domains: string[]
  readonly fields: string[]

  constructor(refusal: CreateTaskRefusal = {}) {
    const { code = '_' } = refusal
    super(undefined, Object.hasOwn(codes, code) ? codes[code] : 'UNKNOWN')
    this.domains = refusal[code.toLowerCase() as DomainFault]?.domain ?? []
    this.fields = refusal.connection_error?.field ?? []
  }
}

/** What stands under which field of the form. */
export function fieldMessages({ code, domains, fields }: CreateSitemoveTaskError): Record<string, string> {
  const names = [domains.join(', ')]
  const either = (one: string, several: string) => ({ domains: domains.length === 1 ? one : several })
  switch (code) {
    case 'CONNECTION_ERROR': {
      const texts = { host: t('Неверный хост'), login: t('Неверный логин'), password: t('Неверный пароль') }
      return Object.fromEntries(Object.entries(texts).filter(([field]) => fields.includes(field)))
    }
    case 'TASK_ALREADY_EXIST':
      return either(
        t('Домен {0} уже существует в другой заявке', names),
        t('Домены {0} уже существуют в другой заявке', names),
      )
    case 'DOMAIN_ALREADY_EXIST':
      return either(t('Домен {0} уже существует в системе', names), t('Домены {0} уже существуют в системе', names))
    case 'BLACKLIST_DOMAIN':
      return either(t('Перенос домена {0} невозможен', names), t('Перенос доменов {0} невозможен', names))
    case 'FORBIDDEN_DOMAIN':
      return either(t('Домен {0} невозможно добавить', names), t('Домены {0} невозможно добавить', names))
    case 'OWN_FTP_ACCOUNT':
      return { host: t('Необходимо указать данные того хостинга, с которого производится перенос') }
    case 'DOMAINS_LIMIT_REACHED':
      return { host: t('Достигнуто ограничение доменов на тестовом периоде') }
    default:
      return {}
  }
}

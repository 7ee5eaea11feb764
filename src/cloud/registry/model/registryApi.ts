import { RefusalError, unlessRefused, type RefusalTable } from '@/core/errors/refusals'
import { t } from '@/core/text/i18n'
import { createServiceClient } from '@/core/transport/clients'
import {
  ConfiguratorServiceHttpClient,
  RegistryServiceHttpClient,
  RepositoryServiceHttpClient,
  StatisticServiceHttpClient,
  TokenServiceHttpClient,
  type RegistryErrorCode,
} from '@/service-definitions/registry.v1'

type Texts = RefusalTable<RegistryErrorCode>

export const generalFailureText = () =>
  t('Не удалось выполнить действие. Попробуйте ещё раз или обратитесь в техническую поддержку.')

const registryErrorTexts = (): Texts => ({
  REGISTRY_NOT_FOUND: t('Реестр не найден. Возможно, он уже удалён.'),
  REGISTRY_BLOCKED: t('Реестр заблокирован, изменения недоступны.'),
  REGISTRY_NOT_PINNED: t('Реестр не закреплён.'),
  LIMIT_REACHED: t('Достигнут лимит реестров. Для увеличения лимита обратитесь в техническую поддержку.'),
  REGION_NOT_FOUND: t('Регион недоступен. Выберите другой.'),
  ACCESS_MODE_UNAVAILABLE: t('Этот режим доступа недоступен для вашего аккаунта.'),
  INVALID_ACCESS_MODE: t('Выберите режим доступа.'),
  PROJECT_NOT_FOUND: t('Проект не найден. Выберите другой.'),
  REPOSITORY_NOT_FOUND: t('Репозиторий не найден. Возможно, он уже удалён.'),
  INVALID_NAME: t(
    'Название должно начинаться с буквы или цифры и может содержать пробел, точку, дефис и нижнее подчеркивание',
  ),
  INVALID_DESCRIPTION: t('Описание содержит недопустимые символы.'),
  NAME_ALREADY_EXISTS: t('Реестр с таким названием уже есть.'),
})

const tokenErrorTexts = (): Texts => ({
  LIMIT_REACHED: t('Достигнут лимит токенов в реестре. Удалите ненужный токен, чтобы создать новый.'),
  INVALID_NAME: {
    text: t('Используйте латинские буквы, цифры, точку, дефис и нижнее подчеркивание. Начните с буквы или цифры.'),
    field: 'name',
  },
  NAME_ALREADY_EXISTS: { text: t('Токен с таким именем уже есть в реестре.'), field: 'name' },
  ROLE_UNAVAILABLE: t('Эта роль недоступна для вашего аккаунта.'),
  INVALID_EXPIRATION: t('Срок действия должен заканчиваться в будущем.'),
  EXPIRATION_LIMIT_EXCEEDED: t('Срок действия больше допустимого. Выберите более раннюю дату.'),
})

export class RegistryServiceError extends RefusalError<RegistryErrorCode> {
  override name = 'RegistryServiceError'
  constructor(refusal?: { code?: RegistryErrorCode }, furtherTexts: Texts = {}) {
    super(refusal, { ...registryErrorTexts(), ...furtherTexts }, generalFailureText())
  }
}

/** The same group of operations, which throw where the reply holds an `error`. */
export const wrapRegistryService = <Group extends object>(group: Group, furtherTexts?: () => Texts) =>
  new Proxy(group, {
    get(_, name) {
      const member: unknown = Reflect.get(group, name)
      if (typeof member !== 'function') return member
      return async (...args: unknown[]) =>
        unlessRefused<{ error?: { code?: RegistryErrorCode } } | undefined>(
          member.apply(group, args),
          (error) => new RegistryServiceError(error, furtherTexts?.()),
        )
    },
  })

export const createRegistryApi = () => ({
  registry: wrapRegistryService(createServiceClient(RegistryServiceHttpClient)),
  repository: wrapRegistryService(createServiceClient(RepositoryServiceHttpClient)),
  token: wrapRegistryService(createServiceClient(TokenServiceHttpClient), tokenErrorTexts),
  configurator: wrapRegistryService(createServiceClient(ConfiguratorServiceHttpClient)),
  statistic: wrapRegistryService(createServiceClient(StatisticServiceHttpClient)),
})
export type RegistryApi = ReturnType<typeof createRegistryApi>

/** For `accept`: a reply with neither a result nor an `error` is a failure too. */
export const unexplained = () => new RegistryServiceError()

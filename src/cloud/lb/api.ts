import { RefusalError, unlessRefused } from '@/core/errors/refusals'
import { t } from '@/core/text/i18n'
import { createServiceClient } from '@/core/transport/clients'
import {
  BalancerServiceHttpClient,
  ConfiguratorServiceHttpClient,
  StatisticServiceHttpClient,
  TargetGroupServiceHttpClient,
  type LbErrorCode,
} from '@/service-definitions/lb.v1'

const refusals = (): Record<LbErrorCode, string> => ({
  INTERNAL_ERROR: t('В сервисе балансировщиков произошла ошибка. Попробуйте ещё раз позже.'),
  INSUFFICIENT_FUNDS: t('На балансе недостаточно средств для создания балансировщика.'),
  LIMIT_REACHED: t('Достигнут лимит балансировщиков. Для его увеличения обратитесь в техническую поддержку.'),
  TYPE_NOT_SUPPORTED: t('Балансировщики этого типа пока недоступны.'),
  INVALID_NAME: t('Название не подходит: используйте буквы, цифры, пробел, дефис и подчёркивание.'),
  INVALID_DESCRIPTION: t('Описание слишком длинное или содержит недопустимые символы.'),
  INVALID_FILTER: t('Не удалось выполнить поиск по балансировщикам.'),
  INVALID_SORT: t('Не удалось отсортировать балансировщики.'),
  REGION_NOT_FOUND: t('Регион недоступен. Выберите другой.'),
  PROJECT_NOT_FOUND: t('Проект не найден. Выберите другой.'),
  SUBNET_EXHAUSTED: t('В приватной подсети нет свободных адресов. Освободите адрес или выберите публичный доступ.'),
  IP_NOT_AVAILABLE: t('Этот IP-адрес уже занят. Проверьте адрес и повторите заказ.'),
  INVALID_IP: t('Введите корректный IP-адрес.'),
  BALANCER_NOT_FOUND: t('Балансировщик не найден. Возможно, он уже удалён.'),
  BALANCER_NOT_READY: t('Балансировщик ещё не готов к работе.'),
  BALANCER_NOT_PINNED: t('Балансировщик не закреплён в меню.'),
  BALANCER_MANAGED_BY_KUBERNETES: t('Балансировщиком управляет Kubernetes: изменения доступны только через Kubectl.'),
  BALANCER_NOT_MANAGED_BY_KUBERNETES: t('Балансировщик не принадлежит кластеру Kubernetes.'),
  GROUP_NOT_FOUND: t('Целевая группа не найдена. Возможно, она уже удалена.'),
  GROUP_NAME_ALREADY_EXISTS: t('Названия целевых групп не должны повторяться.'),
  NAME_ALREADY_EXISTS: t('Группа с таким названием уже есть.'),
  INVALID_PORT: t('Введите номер порта от 1 до 65535.'),
  PORT_ALREADY_USED: t('Этот порт уже используется в другой группе.'),
  PORT_RESERVED: t('Этот порт зарезервирован. Укажите другой порт.'),
  INVALID_HEALTH_CHECK: t('Проверьте порт, интервал и таймаут проверки доступности.'),
  TARGET_NOT_AVAILABLE: t('Один из ресурсов недоступен этому балансировщику. Уберите его из группы.'),
  TARGET_ALREADY_EXISTS: t('Один из ресурсов уже есть в группе.'),
  TARGETS_CHANGED: t('Состав группы изменился. Проверьте его и повторите попытку.'),
  TARGET_NOT_FOUND: t('Ресурс не найден. Возможно, он уже удалён из группы.'),
  TARGET_NOT_EXTERNAL: t('Изменить можно только ресурс, добавленный по IP-адресу.'),
})

export class LbServiceError extends RefusalError<LbErrorCode> {
  override name = 'LbServiceError'

  constructor(refusal?: { code?: LbErrorCode }) {
    super(refusal, refusals())
  }
}

type Guard = <Reply>(request: Promise<Reply>) => Promise<Reply>

/** The same methods; a reply with `error` is thrown. */
const wrapLbClient = <Client extends object>(client: Client, guard: Guard) =>
  new Proxy(client, {
    get(target, name) {
      const member: unknown = Reflect.get(target, name)
      if (typeof member !== 'function') return member
      return async (...given: unknown[]) =>
        unlessRefused(
          guard<{ error?: { code?: LbErrorCode } }>(member.apply(target, given)),
          (error) => new LbServiceError(error),
        )
    },
  })

/** Every request passes `guard`. */
export const createLbApi = (guard: Guard) => ({
  balancer: wrapLbClient(createServiceClient(BalancerServiceHttpClient), guard),
  configurator: wrapLbClient(createServiceClient(ConfiguratorServiceHttpClient), guard),
  statistic: wrapLbClient(createServiceClient(StatisticServiceHttpClient), guard),
  targetGroup: wrapLbClient(createServiceClient(TargetGroupServiceHttpClient), guard),
})

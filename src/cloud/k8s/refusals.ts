import { RefusalError, type RefusalTable } from '@/core/errors/refusals'
import { t } from '@/core/text/i18n'
import type { K8sLimits } from '@/service-definitions/k8s.v1'
import { K8S_CLUSTER_DESCRIPTION_MAX_LENGTH, K8S_CLUSTER_NAME_MAX_LENGTH } from './model/constants'
import { useK8sStore } from './store/k8sStore'

function refusals(limits: K8sLimits, maxNodes = limits.nodes_per_cluster_limit): RefusalTable<string> {
  const reconfiguring = t('Кластер сейчас обновляется. Дождитесь окончания и повторите действие.')
  const nodeCount = t('Указано недопустимое количество нод. Для воркер-группы нужно от {N} до {M} нод.', {
    N: 1,
    M: maxNodes,
  })
  return {
    CUSTOMER_NOT_FOUND: t('Не удалось определить аккаунт. Войдите заново и повторите действие.'),
    CLUSTER_NOT_FOUND: t('Кластер не найден — возможно, он был удалён. Обновите список кластеров.'),
    CLUSTER_BLOCKED: t('Доступ к кластеру ограничен. Проверьте статус аккаунта или напишите в поддержку.'),
    BLOCKED: t('Заблокирован доступ к услуге.'),
    WORKER_GROUP_NOT_FOUND: t('Воркер-группа не найдена — возможно, она была удалена. Обновите страницу.'),
    CLUSTER_IS_RECONFIGURING: reconfiguring,
    ALREADY_RECONFIGURING: reconfiguring,
    UPDATE_CLUSTER_FORBIDDEN: t(
      'Кластер нельзя обновить сейчас — идёт другая операция. Дождитесь её окончания и попробуйте снова.',
    ),
    PROJECT_NOT_FOUND: t('Проект не найден или недоступен.'),
    CLUSTER_LIMIT_EXCEEDED: t('Превышен лимит кластеров.'),
    WORKER_GROUP_REQUIRED: t('Необходимо создать хотя бы одну worker-группу.'),
    REQUIRED_VALIDATION_FAILED: t('Заполнены не все обязательные поля. Проверьте форму и попробуйте снова.'),
    INVALID_CONFIGURATION: t(
      'Не удалось применить конфигурацию кластера — в настройках есть ошибка. Проверьте параметры.',
    ),
    INVALID_REGION: t('Выбранный регион сейчас недоступен. Выберите другой регион из списка.'),
    INCORRECT_KUBERNETES_VERSION: t('Эта версия Kubernetes недоступна. Выберите одну из поддерживаемых версий.'),
    INVALID_WORKER_GROUP_CONFIGURATION: t(
      'Не удалось применить конфигурацию воркер-групп — в настройках есть ошибка. Проверьте параметры групп.',
    ),
    INVALID_NETWORK_CONFIGURATION: t(
      'Не удалось применить сетевые настройки — в конфигурации есть ошибка. Проверьте параметры сети.',
    ),
    DISPLAY_NAME_TOO_LONG: t('Название кластера слишком длинное. Сократите до {N} символов.', {
      N: K8S_CLUSTER_NAME_MAX_LENGTH,
    }),
    DESCRIPTION_TOO_LONG: t('Описание слишком длинное. Сократите до {N} символов.', {
      N: K8S_CLUSTER_DESCRIPTION_MAX_LENGTH,
    }),
    WORKER_GROUP_LIMIT_EXCEEDED: t(
      'Достигнут лимит воркер-групп в кластере — не больше {N}. Удалите ненужную группу, чтобы добавить новую.',
      { N: limits.worker_groups_per_cluster_limit },
    ),
    INVALID_NODE_COUNT: nodeCount,
    INVALID_NODES_COUNT: nodeCount,
    INVALID_NODE_CONFIG: t('Не удалось применить конфигурацию нод — в настройках есть ошибка. Проверьте параметры.'),
    INVALID_SSH_KEY: t(
      'Не удалось добавить SSH-ключ: неверный формат. Вставьте публичный ключ целиком — он начинается с ssh-rsa или ssh-ed25519.',
    ),
    DUPLICATE_NAME: t('Воркер-группа с таким именем уже есть. Задайте другое имя.'),
    INVALID_LABEL_DATA: t('Не удалось сохранить labels: проверьте формат ключей и значений.'),
    INVALID_TAINT_DATA: t(
      'Не удалось сохранить taint: проверьте формат — ключ, значение и эффект (NoSchedule, PreferNoSchedule или NoExecute).',
    ),
    LAST_WORKER_GROUP: t(
      'Нельзя удалить последнюю воркер-группу — в кластере должна остаться хотя бы одна. Сначала создайте новую группу.',
    ),
    NODE_UNAVAILABLE: t('Нода недоступна — возможно, она перезапускается. Обновите статус через минуту.'),
    CANNOT_INSTALL_PREINSTALLED: t('Это дополнение уже установлено по умолчанию — устанавливать повторно не нужно.'),
    CANNOT_DELETE_PREINSTALLED: t('Этот аддон предустановлен и нужен для работы кластера — удалить его нельзя.'),
  }
}

/**
 * A code has one text on every screen; one without a text gets the screen's `fallback`.
 *
 *     accept(request, 'group', (error) => k8sRefusal(error, t('Не удалось …'), { maxNodes }))
 */
export const k8sRefusal = (
  error: { code: string } | undefined,
  fallback?: string,
  { maxNodes }: { maxNodes?: number } = {},
) => new RefusalError(error, refusals(useK8sStore().limits, maxNodes), fallback)

export const changesFailedText = () =>
  t(
    'Не удалось применить изменения — конфигурация осталась прежней. Попробуйте ещё раз. Если ошибка повторяется, напишите в поддержку.',
  )

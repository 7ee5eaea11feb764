/*
 * Defines the quest's tasks, their budgets and storage ranges, the texts that tell their stories,
 * and the choice of the next task. The type names tie these together: each is a key in the storage
 * and story tables and appears once in taskList. The quest store uses the same list to translate
 * between these types and the service's exercise names.
 */
import { t } from '@/core/text/i18n'
import type { ExerciseType } from '@/service-definitions/promo.v1'
import { NY2027_COMPONENT_LIMITS } from './components'

/**
 * A new name here must also get a storage size and a story, which the Record types enforce; its
 * entry in taskList is not enforced.
 */
export type Ny2027TaskType =
  | 'LEARNING_PLATFORM'
  | 'HIGHLOAD_SHOP'
  | 'INTERNAL_PORTAL_CRM'
  | 'VIDEO_STREAMING_SERVICE'
  | 'MOBILE_APP_BACKEND'

export interface Ny2027Task {
  type: Ny2027TaskType
  /**
   * The service's name for the task. It can't be derived from the type: HIGHLOAD_SHOP goes with
   * SCENARIO_TYPE_ECOMMERCE_SALE.
   */
  exercise: ExerciseType
  /** What the project may cost. */
  credits: number
}

/**
 * The order matters, as findNextTask walks it. The budget of VIDEO_STREAMING_SERVICE is far larger
 * because its storage may reach 2_000_000, which alone costs 240_000 credits and leaves 15_000 for
 * everything else. The 2_400 of LEARNING_PLATFORM cost just 288 of its 2_000.
 */
export const taskList: Ny2027Task[] = [
  { type: 'LEARNING_PLATFORM', exercise: 'SCENARIO_TYPE_ONLINE_LEARNING_PLATFORM', credits: 2_000 },
  { type: 'HIGHLOAD_SHOP', exercise: 'SCENARIO_TYPE_ECOMMERCE_SALE', credits: 2_100 },
  { type: 'INTERNAL_PORTAL_CRM', exercise: 'SCENARIO_TYPE_INTERNAL_PORTAL_CRM', credits: 1_300 },
  { type: 'VIDEO_STREAMING_SERVICE', exercise: 'SCENARIO_TYPE_VIDEO_STREAMING_SERVICE', credits: 255_000 },
  { type: 'MOBILE_APP_BACKEND', exercise: 'SCENARIO_TYPE_MOBILE_APP_BACKEND', credits: 1_300 },
]

/** The largest object storage that a task's slider offers. */
export const NY2027_TASK_STORAGE_GB: Record<Ny2027TaskType, number> = {
  LEARNING_PLATFORM: 2_400,
  HIGHLOAD_SHOP: 1_200,
  INTERNAL_PORTAL_CRM: 150,
  VIDEO_STREAMING_SERVICE: NY2027_COMPONENT_LIMITS.S3.DISK.max,
  MOBILE_APP_BACKEND: 600,
}

/** The first unsolved one behind the current, and then from the list's beginning. */
export function findNextTask(current: Ny2027TaskType, solved: ReadonlySet<Ny2027TaskType>) {
  // The index splits the list in two, and the current task belongs to neither half.
  const place = taskList.findIndex(({ type }) => type === current)
  // From VIDEO_STREAMING_SERVICE, at index 3, the search goes to MOBILE_APP_BACKEND and then to
  // the first three. The result is undefined when all the others are solved, even if the current
  // one is not.
  return [...taskList.slice(place + 1), ...taskList.slice(0, place)].find(({ type }) => !solved.has(type))
}

/**
 * A function, so that the texts are translated when they are asked for. The hints are only text:
 * changing one alters neither prices nor limits.
 */
export const taskStories = (): Record<
  Ny2027TaskType,
  { badge: string; title: string; description: string; hints: string[] }
> => ({
  LEARNING_PLATFORM: {
    badge: t('Образование'),
    title: t('Платформа онлайн-обучения'),
    description: t(
      'Онлайн-школа с курсами, тестами и множеством видеолекций. Пики нагрузки приходятся на утро и вечер, а прогресс ученика терять нельзя.',
    ),
    hints: [
      t('Для видео нужен заметный объем хранилища'),
      t('Прогрессу и оценкам нужна управляемая база данных'),
      t('Резервные копии обязательны'),
    ],
  },
  HIGHLOAD_SHOP: {
    badge: 'E-commerce',
    title: t('Распродажа: highload-магазин'),
    description: t(
      'Магазин готовится к распродаже: короткий и очень плотный всплеск трафика и заказов. Ни один заказ не должен потеряться.',
    ),
    hints: [
      t('Пик на порядок выше обычной нагрузки, поэтому нужен запас ядер и памяти'),
      t('Статику и картинки каталога лучше раздавать через CDN'),
      t('База заказов должна выдержать нагрузку и иметь резервные копии'),
    ],
  },
  INTERNAL_PORTAL_CRM: {
    badge: t('Корпоративный сектор'),
    title: t('Внутренний портал / CRM'),
    description: t(
      'Контакты, сделки и документы отдела продаж. Нагрузка невысокая и предсказуемая, но данные строго конфиденциальны.',
    ),
    hints: [
      t('Доступ нужен через приватную сеть, а не из открытого интернета'),
      t('Больших вычислительных мощностей не требуется'),
      t('Резервные копии обязательны'),
    ],
  },
  VIDEO_STREAMING_SERVICE: {
    badge: t('Медиа контент'),
    title: t('Видеостриминговый сервис'),
    description: t(
      'Огромная видеотека по подписке. Зрители смотрят ее по всему миру из самых разных сетей, в том числе мобильных.',
    ),
    hints: [
      t('Нужно по-настоящему большое объектное хранилище'),
      t('Видео доставляется через CDN'),
      t('Некоторые мобильные операторы дают только IPv6'),
    ],
  },
  MOBILE_APP_BACKEND: {
    badge: 'Mobile backend',
    title: t('Backend мобильного приложения'),
    description: t(
      'API принимает множество коротких запросов с тысяч устройств. Больших файлов нет, зато база данных и сеть критичны.',
    ),
    hints: [
      t('Пропускная способность важнее диска'),
      t('Мобильные сети переходят на IPv6'),
      t('Профили и сессии должны пережить перезапуск: нужны отказоустойчивая база и резервные копии'),
    ],
  },
})

/*
 * Supplies the cards that present the paid services, each with an id, an icon and translated
 * texts.
 */
import { t } from '@/core/text/i18n'

/**
 * A function, so that t runs when the list is asked for and not while the module loads. Product
 * names go without t, as they read the same in any language.
 */
export const paidServices = () => [
  {
    id: 'mail',
    icon: 'mail-20-outlined',
    title: t('Почта'),
    description: t('Ящики на Вашем собственном домене.'),
    points: [t('Защита от спама'), t('Пересылка и автоответчик')],
  },
  {
    id: 'sites',
    icon: 'globe-20-outlined',
    title: t('Сайты'),
    description: t('Больше сайтов, баз данных и места на диске.'),
    points: [t('Бесплатные SSL-сертификаты'), t('Доступ по SSH')],
  },
  {
    id: 'addons',
    icon: 'layer-20-outlined',
    title: t('Дополнительные услуги'),
    description: t('Кеширование и поиск для быстрых сайтов.'),
    points: ['Redis, Memcached, Tarantool', 'Sphinx'],
  },
  {
    id: 'crontab',
    icon: 'taskList-20-outlined',
    title: t('Задачи по расписанию'),
    description: t('Скрипты запускаются сами в нужное время.'),
    points: [t('Гибкое расписание'), t('История запусков')],
  },
]

/** What the back end refuses to do with sites, and what the customer can do then. */
import type { RefusalTable } from '@/core/errors/refusals'
import { t } from '@/core/text/i18n'
import { describeSiteName } from './siteName'

export const refusals = (): RefusalTable<string> => ({
  SITENAME_INVALID: { text: describeSiteName(), field: 'name' },
  SITENAME_REQUIRED: { text: describeSiteName(), field: 'name' },
  SITE_ALREADY_EXIST: { text: t('Сайт с таким именем уже существует'), field: 'name' },
  SITE_LIMIT_EXCEEDED: t('Превышен лимит сайтов'),
  SITE_NOT_FOUND: t('Такого сайта больше нет. Обновите страницу.'),
  DOMAIN_NOT_FOUND: t('Такого домена больше нет. Обновите страницу.'),
  DOMAIN_LINK_NOT_AVAILABLE: t('Домен уже прикреплен к другому сайту. Сначала открепите его там.'),
  DOMAIN_NOT_LINKED_TO_ANY_SITE: t('Домен уже откреплен от сайта. Обновите страницу.'),
  DOMAIN_NOT_LINKED: t('Домен не прикреплен к сайту. Прикрепите его и повторите.'),
  INVALID_DOMAIN: t('Для этого домена профилировщик недоступен. Выберите другой домен сайта.'),
  INVALID_PHP_VERSION: t('Профилировщик не работает с этой версией PHP. Выберите в настройках домена другую.'),
  PLAN_NOT_SUPPORTED: t('На вашем тарифе профилировщик недоступен. Перейдите на другой тариф.'),
  OUT_OF_SITE: t('Для профилировщика нужен еще один сайт. Удалите ненужный сайт или увеличьте лимит тарифа.'),
  OUT_OF_QUOTA: t('На диске не хватает места. Удалите ненужные файлы или увеличьте лимит тарифа.'),
  ORDER_PROCESSING: t('Интерфейс уже устанавливается. Дождитесь окончания.'),
  GUI_NOT_INSTALLED: t('Интерфейс еще не установлен. Сначала включите профилировщик для домена.'),
})

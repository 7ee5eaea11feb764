/** The sections that an account's menu lists, as the older panel names them. */
import type { PlanGroup } from '@/service-definitions/customerRecord'

/**
 * The order of these keys is the order of the menu, and each key is also the entry's `path`.
 */
const titles = {
  vps: 'Облако',
  fm: 'Файловый менеджер',
  ftp: 'FTP',
  sites: 'Сайты',
  mysql: 'MySQL',
  cms: 'Установка CMS',
  domains: 'Домены',
  dns: 'DNS',
  backup: 'Резервные копии',
  crontab: 'Crontab',
  mail: 'Почта',
  cloudservices: 'Дополнительные услуги',
  server: 'Сервер',
  partnership: 'Партнерство',
  partners: 'Партнеры',
  payout: 'Выплаты',
  promo: 'Рекламные материалы',
  'new-year-2025': 'Новогодняя акция',
  support: 'Поддержка',
  log: 'Логи',
  info: 'Нагрузка',
  pay: 'Оплата',
  services: 'Услуги',
  switchtopaid: 'Платный хостинг',
  document: 'Документы',
  settings: 'Настройки',
  multiaccounts: 'Связанные аккаунты',
  feedback: 'Обратная связь',
}
type Section = keyof typeof titles

const everywhere: Section[] = [
  'new-year-2025',
  'domains',
  'dns',
  'support',
  'pay',
  'document',
  'settings',
  'multiaccounts',
  'feedback',
]
const hosting: Section[] = ['fm', 'ftp', 'sites', 'mysql', 'cms', 'backup', 'log', 'info']
const partner: Section[] = ['partnership', 'partners', 'payout', 'promo']
const paid: Section[] = ['vps', 'crontab', 'mail', 'cloudservices', 'server', 'services', ...partner]

/**
 * A group without an entry here gets the full paid menu: every title except `switchtopaid`. So a
 * new section has to be added to the lists above, not just to `titles`, before anyone sees it.
 */
const sections: Partial<Record<PlanGroup, Section[]>> = {
  free: [...hosting, 'mail', 'cloudservices', 'switchtopaid', ...everywhere],
  cloud: ['vps', 'services', 'switchtopaid', ...partner, ...everywhere],
}

/**
 * The lists only decide what is open; the order comes from `titles`. Because of the set, a section
 * named in two lists still appears once.
 */
export function menuOf(group: PlanGroup) {
  const open = new Set(sections[group] ?? [...hosting, ...paid, ...everywhere])
  return Object.entries(titles).flatMap(([path, text]) => (open.has(path as Section) ? [{ path, text }] : []))
}

/** The marketplace: what can be installed on a server. */
import type { SoftwareCategory, SoftwareFieldCommon, SoftwareInfo, SoftwareLicense } from '@/service-definitions/vps.v1'
import { pricesOf } from './account'
import { paramsOf } from './tariffs'

const category = (sys_name: string, name: string, name_en: string): SoftwareCategory => ({
  sys_name,
  name,
  name_en,
  is_main: true,
  icon_svg:
    '<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 16 16" width="16" height="16" fill="none" stroke="currentColor"><rect x="2.5" y="2.5" width="11" height="11" rx="2"/></svg>',
})
const system = category('operating_system', 'Операционные системы', 'Operating systems')
const cms = category('cms', 'Сайты и CMS', 'Sites and CMS')
const tools = category('development', 'Разработка', 'Development')
const panels = category('control_panel', 'Панели управления', 'Control panels')

let lastId = 100
function item(
  display_name: string,
  version: string,
  kind: SoftwareCategory,
  colour: string,
  facts: SoftwareInfo = {},
): SoftwareInfo {
  const name = display_name.toLowerCase().replaceAll(' ', '-')
  const icon = `/files/software/${colour}/${display_name[0]}`
  return {
    id: ++lastId,
    name,
    slug: `${name}-${version.replaceAll('.', '-')}`,
    display_name,
    version,
    description: `<p>${display_name} ${version}: готово к работе сразу после установки.</p>`,
    description_en: `<p>${display_name} ${version}: ready for work once installed.</p>`,
    documentation_slug: name,
    is_available: true,
    requirements: paramsOf([1, 1, 10]),
    allowed_ipv6_only: kind === system,
    category: [kind],
    ...facts,
    metadata: {
      icon,
      icon2x: icon,
      weight: 1_000 - lastId,
      is_pinned: true,
      primary_color: `#${colour}`,
      secondary_color: `color-mix(in srgb, #${colour}, black 35%)`,
      ...facts.metadata,
    },
  }
}

const field = (variable: string, label: string, label_en: string, more: Partial<SoftwareFieldCommon> = {}) => ({
  common: { variable, label, label_en, ...more },
})
const wordpressFields = [
  { domain_field: { ...field('zorun_fqdn', 'Домен', 'Domain'), allow_tech_domain: true } },
  { email_field: field('zorun_email', 'E-mail администратора', "Administrator's e-mail") },
  {
    text_field: {
      ...field('zorun_login', 'Логин администратора', "Administrator's login", {
        default_value: 'admin',
        validation_regex: '^[a-z][a-z0-9_]{2,15}$',
        validation_error_text: 'От 3 до 16 строчных латинских букв и цифр',
        validation_error_text_en: '3 to 16 small Latin letters and digits',
      }),
      is_editable: true,
    },
  },
  {
    password_field: {
      ...field('zorun_password', 'Пароль администратора', "Administrator's password"),
      auto_generated: true,
    },
  },
  {
    text_field: {
      ...field('zorun_db_name', 'Имя базы данных', 'Database name', {
        default_value: 'wordpress',
        validation_regex: '^\\w+$',
        is_additional: true,
      }),
      is_editable: true,
    },
  },
  { text_field: field('zorun_wp_plugin_list', 'Плагины', 'Plug-ins', { is_additional: true, is_custom: true }) },
]
const giteaFields = [
  { domain_field: field('zorun_fqdn', 'Домен', 'Domain') },
  {
    text_field: field('zorun_login', 'Логин администратора', "Administrator's login", {
      default_value: 'git-admin',
      description: 'Его можно будет изменить <b>после установки</b>.',
      description_en: 'It can be changed <b>after the installation</b>.',
    }),
  },
  {
    text_field: {
      // The pattern is sound for the installer, and none for a browser that reads Unicode.
      ...field('zorun_title', 'Название', 'Title', { default_value: 'my-code', validation_regex: '^[a-z\\_-]+$' }),
      is_editable: true,
    },
  },
]

const license = (id: number, plan: string, billing: SoftwareLicense['billing'], primary = true): SoftwareLicense => ({
  id,
  display_name: 'HostDesk',
  plan,
  primary,
  billing,
  additional_info: `Тариф ${plan}`,
  additional_info_en: `The ${plan} plan`,
})
export const licenses = [
  license(12, 'Pro', { hourly: pricesOf(900) }),
  license(11, 'Lite', { daily: { price_day: 10, price_month: 300 } }),
  license(13, 'Antivirus', { monthly: { price_month: 450 } }, false),
  { ...license(14, 'Business', { monthly: { price_month: 1500 } }), display_name: 'CallDesk' },
]

const folded = (title: string, text: string) =>
  `<div class="collapse-block"><p class="collapse-block__trigger">${title}</p><div class="collapse-block__body-wrapper">${text}</div></div>`

export const marketplace = [
  item('Ubuntu', '24.04', system, 'c2410c'),
  item('Ubuntu', '22.04', system, 'c2410c'),
  item('Debian', '12', system, 'be123c'),
  item('AlmaLinux', '9', system, '0369a1'),
  item('Docker', '27', tools, '1d4ed8'),
  item('WordPress', '6.7', cms, '155e75', {
    requirements: paramsOf([1, 2, 15]),
    requires_public_ip: true,
    field_data: wordpressFields,
    description: `<p>Блог или сайт, готовый к работе.</p>${folded('Где лежат файлы', '/var/www/wordpress')}`,
    description_en: `<p>A blog or site, ready for work.</p>${folded('Where the files are', '/var/www/wordpress')}`,
  }),
  item('HostDesk', '6', panels, '15803d', {
    requirements: paramsOf([2, 2, 30]),
    requires_public_ip: true,
    license: licenses.slice(0, 3),
  }),
  item('GitLab', '17', tools, '7e22ce', { requirements: paramsOf([4, 6, 80]), metadata: { is_new: true } }),
  item('Joomla', '5', cms, 'a16207', { is_available: false, metadata: { is_pinned: false } }),
  item('CallDesk', '3', panels, '0f766e', { license: licenses.slice(3), metadata: { is_pinned: false } }),
  item('Gitea', '1.22', tools, '4d7c0f', { field_data: giteaFields, metadata: { is_pinned: false } }),
]

export const findSoftware = (id: unknown) => marketplace.find((software) => software.id === Number(id))
export const softwareNamed = (name: string) => marketplace.find((software) => software.name === name)!
export const isSystem = (software: SoftwareInfo) => !!software.category?.includes(system)

export const userImage: SoftwareInfo = { id: 1, name: 'userimage', slug: 'userimage', display_name: 'Свой образ' }

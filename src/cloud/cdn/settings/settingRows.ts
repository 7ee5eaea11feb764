import type { Component } from 'vue'
import { t } from '@/core/text/i18n'
import type { Settings } from '@/service-definitions/cloudCdn.v1'
import { toShownOrigin } from '../domains/names'
import type { SwitchedSetting } from './cdnSettings'
import AlwaysOnlineModal from './dialogs/CloudCdnListSlugSettingsAlwaysOnlineModal.vue'
import BrowserCachingModal from './dialogs/CloudCdnListSlugSettingsBrowserCachingModal.vue'
import CachingModal from './dialogs/CloudCdnListSlugSettingsCachingModal.vue'
import CorsModal from './dialogs/CloudCdnListSlugSettingsCorsModal.vue'
import HideHeadersModal from './dialogs/CloudCdnListSlugSettingsHideHeadersModal.vue'
import HttpMethodsModal from './dialogs/CloudCdnListSlugSettingsHttpMethodsModal.vue'
import RequestHeadersModal from './dialogs/CloudCdnListSlugSettingsRequestHeadersModal.vue'
import ResponseHeadersModal from './dialogs/CloudCdnListSlugSettingsResponseHeadersModal.vue'
import SecureTokenModal from './dialogs/CloudCdnListSlugSettingsSecureTokenModal.vue'
import { staleTitle } from './dialogs/rules'

export interface SettingRow {
  /** Absent: it cannot be switched off. */
  name?: SwitchedSetting
  title: string
  hint: string
  /** Where it has parameters: what they are now, and what edits them. */
  summary?: string
  dialog?: Component
  dialogProps?: object
}

const seconds = (time: number) => `${t('Секунд:')} ${time}`

const cachingRows = (now: Settings): SettingRow[] => [
  {
    title: t('Кэширование на CDN'),
    hint: t('Как долго контент хранится на серверах CDN.'),
    summary: seconds(now.caching_time),
    dialog: CachingModal,
  },
  {
    name: 'caching_time_browser',
    title: t('Кэширование в браузере'),
    hint: t('Как долго контент хранится в браузере посетителя.'),
    summary: seconds(now.caching_time_browser.time),
    dialog: BrowserCachingModal,
  },
  {
    name: 'stale',
    title: t('Всегда онлайн'),
    hint: t('Отдавать сохранённую копию, когда источник недоступен.'),
    summary: now.stale.type.map(staleTitle).join(', '),
    dialog: AlwaysOnlineModal,
  },
  {
    name: 'follow_origin_redirect',
    title: t('Следовать перенаправлениям источника'),
    hint: t('CDN сам переходит по адресу, на который перенаправляет источник.'),
  },
  {
    name: 'ignore_cookie',
    title: t('Игнорировать cookie'),
    hint: t('Запросы с разными cookie получают одну копию файла.'),
  },
  {
    name: 'ignore_query_string',
    title: t('Игнорировать параметры запроса'),
    hint: t('Адреса, которые различаются только параметрами, получают одну копию файла.'),
  },
]

const accessRows = (now: Settings, cdnDisplayName: string): SettingRow[] => [
  {
    name: 'redirect_http_to_https',
    title: t('Перенаправлять с HTTP на HTTPS'),
    hint: t('Контент отдаётся только по защищённому соединению.'),
  },
  {
    name: 'tokenized_url_secure_key',
    title: 'Secure Token',
    hint: t('Контент доступен только по подписанным ссылкам.'),
    dialog: SecureTokenModal,
  },
  {
    name: 'allowed_http_methods',
    title: t('Разрешенные HTTP-методы'),
    hint: t('Позволяет задать HTTP-методы, разрешенные для обращения к контенту.'),
    summary: now.allowed_http_methods.http_method.join(', '),
    dialog: HttpMethodsModal,
    dialogProps: { cdnDisplayName },
  },
]

const deliveryRows = (): SettingRow[] => [
  { name: 'http3_enabled', title: 'HTTP/3', hint: t('Ускоряет загрузку в нестабильных сетях.') },
  { name: 'gzip_compression', title: t('Сжатие GZip'), hint: t('Уменьшает размер ответов.') },
  {
    name: 'content_slice',
    title: t('Доставка по частям'),
    hint: t('Большие файлы запрашиваются и кэшируются частями.'),
  },
]

const headerRows = (now: Settings): SettingRow[] => [
  {
    name: 'static_request_headers',
    title: t('Добавить заголовки запросов'),
    hint: t('Свои заголовки в запросах к источнику.'),
    summary: Object.entries(now.static_request_headers.value)
      .map(([name, value]) => `${name}: ${value}`)
      .join(', '),
    dialog: RequestHeadersModal,
  },
  {
    name: 'cors',
    title: t('Включить поддержку заголовка CORS'),
    hint: t('Разрешает другим сайтам запрашивать контент.'),
    summary: now.cors.value.map(toShownOrigin).join(', '),
    dialog: CorsModal,
  },
  {
    name: 'static_response_headers',
    title: t('Добавить заголовки ответов'),
    hint: t('Свои заголовки в ответах посетителям.'),
    summary: now.static_response_headers.header
      .filter(({ name, value }) => name && value?.length)
      .map(({ name, value }) => `${name}: ${value.join(', ')}`)
      .join(', '),
    dialog: ResponseHeadersModal,
  },
  {
    name: 'response_headers_hiding_policy',
    title: t('Скрыть заголовки ответов'),
    hint: t('Заголовки, которых посетители не увидят.'),
    summary: now.response_headers_hiding_policy.header.join(', '),
    dialog: HideHeadersModal,
  },
]

export const settingGroups = (now: Settings, resourceName: string) => [
  { title: t('Кэширование'), rows: cachingRows(now) },
  { title: t('Безопасность'), rows: accessRows(now, resourceName) },
  { title: t('Доставка контента'), rows: deliveryRows() },
  { title: t('HTTP-заголовки'), rows: headerRows(now) },
]

import type { ReceivedSettings, Settings } from '@/service-definitions/cloudCdn.v1'

const defaultCdnSettings = ({ gzip_compression: gzip }: ReceivedSettings): Settings => ({
  caching_time: 0,
  follow_origin_redirect: { enable: false },
  caching_time_browser: { enable: false, time: 0 },
  ignore_cookie: false,
  ignore_query_string: false,
  stale: { enable: false, type: [] },
  redirect_http_to_https: false,
  is_allowed_http_methods_locked: false,
  tokenized_url_secure_key: { enable: false, include_ip: false },
  allowed_http_methods: { enable: false, http_method: [] },
  http3_enabled: false,
  gzip_compression: { enable: !gzip }, // the only one that is on where nothing is said of it
  content_slice: false,
  static_request_headers: { enabled: false, value: {} },
  cors: { enabled: false, value: [] },
  static_response_headers: { enable: false, header: [] },
  response_headers_hiding_policy: { enabled: false, header: [] },
})

/** All settings, in a record that shares nothing with the received one. */
export function normalizeCdnSettings(received: ReceivedSettings = {}): Settings {
  const given = JSON.parse(JSON.stringify(received))
  const entries = Object.entries(defaultCdnSettings(given)).map(([name, absent]) => [
    name,
    typeof absent === 'object' ? { ...absent, ...given[name] } : (given[name] ?? absent),
  ])
  return Object.fromEntries(entries)
}

/** Those that are on or off, by a flag of their own or as a whole. */
export type SwitchedSetting = Exclude<keyof Settings, 'caching_time' | 'is_allowed_http_methods_locked'>

export function isSettingOn(settings: Settings, name: SwitchedSetting) {
  const setting = settings[name]
  if (typeof setting !== 'object') return setting
  return 'enabled' in setting ? setting.enabled : setting.enable
}

/** The setting keeps its parameters. */
export function switched(settings: Settings, name: SwitchedSetting, isOn: boolean): Partial<Settings> {
  const setting = settings[name]
  return {
    [name]: typeof setting === 'object' ? { ...setting, ['enabled' in setting ? 'enabled' : 'enable']: isOn } : isOn,
  }
}

/** What the page gives each of its dialogs. */
export interface SettingProps {
  cdnSettings: Settings
  /** Takes only what the dialog has edited. */
  save: (part: Partial<Settings>) => Promise<unknown>
}

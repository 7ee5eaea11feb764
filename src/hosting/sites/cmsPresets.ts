/** What the makers of a CMS recommend for PHP. */
type Directives = readonly (readonly [name: string, value: string | number])[]

const bitrix = (charset: string): Directives => [
  ['mbstring.internal_encoding', charset],
  ['mbstring.func_overload', 2],
  ['max_input_vars', '16000'],
  ['memory_limit', '3G'],
  ['session.entropy_file', '/dev/urandom'],
  ['session.entropy_length', '128'],
  ['short_open_tag', '1'],
  ['display_errors', '1'],
  ['allow_url_include', 'Off'],
  ['allow_url_fopen', 'Off'],
  ['default_socket_timeout', 60],
  ['default_charset', charset],
]

export const CMS_PHP_PRESETS = {
  'bitrix-utf-8': { default: bitrix('UTF-8') },
  'bitrix-cp1251': { default: bitrix('cp1251') },
  amiro: {
    default: [
      ['xcache.cacher', 'Off'],
      ['xcache.optimizer', 'Off'],
      ['xcache.stat', 'Off'],
    ],
  },
  dle: { default: [['allow_url_include', 'Off']] },
} satisfies Record<string, { default: Directives }>

export const getCmsPresetDirectives = (preset: keyof typeof CMS_PHP_PRESETS): Directives =>
  CMS_PHP_PRESETS[preset].default

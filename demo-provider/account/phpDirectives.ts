/** What customers may set for PHP, as the provider's catalogue lists it. */
import type { PhpDirective } from '@/service-definitions/siteProtected.v1'

/**
 * Entries are parted by any white space, so none may contain a space, and line breaks carry no
 * meaning.
 */
const catalogue: Record<NonNullable<PhpDirective['type_value']>, string> = {
  // name:first version:first version without it
  boolean: `
    allow_url_fopen allow_url_include:5.2 display_errors display_startup_errors file_uploads html_errors
    log_errors magic_quotes_gpc::5.4 register_globals::5.4 session.cookie_httponly:5.2 session.use_strict_mode:5.5
    short_open_tag track_errors::8.0 xcache.cacher::7.0 xcache.optimizer::7.0 xcache.stat::7.0 zlib.output_compression`,
  integer: `
    default_socket_timeout error_reporting max_execution_time max_file_uploads:5.2 max_input_time max_input_vars:5.3
    mbstring.func_overload::8.0 memory_limit opcache.revalidate_freq:5.5 post_max_size session.entropy_length::7.1
    session.gc_maxlifetime upload_max_filesize`,
  string: `
    auto_append_file auto_prepend_file date.timezone:5.1 default_charset disable_functions error_log include_path
    mbstring.internal_encoding open_basedir session.entropy_file::7.1 session.name session.save_handler
    session.save_path`,
}

/**
 * The dot decides the page: `session.name` gives `session.configuration.php#ini.session.name`,
 * while `memory_limit` gives `ini.core.php#ini.memory-limit`.
 */
const pageOf = (name: string) => {
  const [extension, rest] = name.split('.')
  const anchor = name.replaceAll('_', '-')
  return rest ? `${extension}.configuration.php#ini.${anchor}` : `ini.core.php#ini.${anchor}`
}

/**
 * Each text starts with a line break; without the trim the split would yield an empty first entry,
 * and so a directive with no name.
 */
export const phpDirectives: PhpDirective[] = Object.entries(catalogue).flatMap(([type, entries]) =>
  entries
    .trim()
    .split(/\s+/)
    .map((entry) => {
      // Parts left out become empty strings: `register_globals::5.4` has no first version and is
      // removed in 5.4, and `memory_limit` has neither.
      const [name = '', available_since = '', removed_in = ''] = entry.split(':')
      return {
        name,
        type_value: type as PhpDirective['type_value'],
        documentation_url: pageOf(name),
        available_since,
        removed_in,
      }
    }),
)

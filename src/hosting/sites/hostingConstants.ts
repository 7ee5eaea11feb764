/** What the hosting sections share about PHP and the statistics of servers. */

/** Every version that the hosting knows, the oldest first. */
export const PHP_VERSIONS = [
  ...['4.4', '5.2', '5.3', '5.4', '5.5', '5.6', '7.0', '7.1', '7.2'],
  ...['7.3', '7.4', '8.0', '8.1', '8.2', '8.3', '8.4', '8.5'],
]
/** The interpreter of a version is this and the version. */
export const PHP_BINARY_PATH_PREFIX = '/usr/local/bin/php'

/** How the server's creation date is written. */
export const DATE_FORMAT = 'dd.MM.yyyy'
/** Names an empty memory slot in a server's description. */
export const EMPTY_VALUE_TEXT = '[empty]'
export const MEBIBYTE = 1_048_576

export const StatisticPeriod = { day: 'day', week: 'week', month: 'month', year: 'year' } as const
export const STATISTIC_PERIODS = Object.values(StatisticPeriod)
export const StatisticMetric = {
  cpu: 'cpu',
  loadAverage: 'average_load',
  storage: 'storage',
  network: 'network',
} as const

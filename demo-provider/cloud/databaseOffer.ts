/** The sizes and parameters in which managed databases are sold. */
import type { ServiceConfiguration, ServiceType } from '@/service-definitions/cloud.v1'
import type {
  DatabaseEngine,
  DatabaseEngineKey,
  DatabaseParams,
  ParamConfig,
} from '@/service-definitions/cloudDatabase.v1'

/**
 * The lower-case type doubles as the name of the property that holds the engine's part of a
 * configuration or service.
 */
export const engineKeyOf = ({ type }: { type: ServiceType }) => type.toLowerCase() as DatabaseEngineKey

/**
 * The kind is told by which property is present, so an empty object is enough.
 */
const integer = { integer_value: {} }
/**
 * One table feeds both the offer and the check: a name added here is offered with its usual value
 * and accepted by areValidParams. Values are text because some, such as 18446744073709551615,
 * exceed what a number holds exactly.
 */
const parameters: Record<DatabaseEngine, Record<string, [usual: string, kind: ParamConfig]>> = {
  mysql: {
    max_connections: ['100', integer],
    max_join_size: ['18446744073709551615', integer],
    long_query_time: ['10.0', { float_value: {} }],
    default_time_zone: ['+03:00', { string_value: {} }],
    transaction_isolation: [
      'REPEATABLE-READ',
      { enum_value: { value: ['READ-COMMITTED', 'REPEATABLE-READ', 'SERIALIZABLE'] } },
    ],
    sql_mode: ['STRICT_TRANS_TABLES', { set_value: { value: ['STRICT_TRANS_TABLES', 'NO_ZERO_DATE', 'ANSI_QUOTES'] } }],
  },
  postgresql: {
    max_connections: ['100', integer],
    temp_file_limit: ['-1', integer],
    random_page_cost: ['1.1', { float_value: {} }],
    timezone: ['Europe/Moscow', { string_value: {} }],
    log_line_prefix: ['%m [%p] ', { string_value: {} }],
    synchronous_commit: ['on', { enum_value: { value: ['on', 'off', 'local'] } }],
    log_destination: ['stderr', { set_value: { value: ['stderr', 'csvlog'] } }],
  },
}

/**
 * The position matters: it gives the number at the end of a configuration's id, and index 2 is the
 * size sold abroad.
 */
const sizes = [
  { cpu_count: 1, memory: 1_024, disk_size: 10_240 },
  { cpu_count: 2, memory: 2_048, disk_size: 30_720 },
  { cpu_count: 4, memory: 8_192, disk_size: 81_920 },
]

/** Every size of every version at home, then the largest of each abroad. */
export function databaseConfigurations(engine: DatabaseEngine, versions: [ServiceType, string][], basePrice: number) {
  const own = Object.entries(parameters[engine])
  // Price follows the processor count: with a base price of 10, four processors cost 40 a day and
  // 1200 a month. The connection limit grows likewise, to 400, and replaces the usual 100 from the
  // table.
  const offer = (region: string, [type, version]: [ServiceType, string], size: number): ServiceConfiguration => {
    const { cpu_count, memory, disk_size } = sizes[size]
    const usual = Object.fromEntries(own.map(([name, [value]]) => [name, value]))
    return {
      id: `${region}_${type.toLowerCase()}_${size + 1}`,
      type,
      region,
      price_day: basePrice * cpu_count,
      price_month: basePrice * cpu_count * 30,
      [engineKeyOf({ type })]: {
        cpu_count,
        memory: String(memory),
        disk_size: String(disk_size),
        version,
        display_version: version,
        param_default: { ...usual, max_connections: String(100 * cpu_count) },
        param_config: own.map(([name, [, kind]]) => ({
          name,
          documentation_link: `https://zorun.example/help/${engine}/${version}#${name}`,
          ...kind,
        })),
      },
    }
  }
  // Two versions give six offers at home, ordered by size and then version, followed by two abroad
  // whose ids end in 3.
  return [
    ...sizes.flatMap((_, size) => versions.map((version) => offer('ru1', version, size))),
    ...versions.map((version) => offer('kz1', version, 2)),
  ]
}

/**
 * Parameters that are not given are fine; one bad value refuses the whole set.
 */
export const areValidParams = (engine: DatabaseEngine, param: DatabaseParams = {}) =>
  Object.entries(param).every(([name, value]) => {
    // Looks at own names alone, so an inherited one such as "constructor" is not taken for a
    // parameter.
    if (!Object.hasOwn(parameters[engine], name)) return false
    const { integer_value, float_value, enum_value, set_value } = parameters[engine][name][1]
    // Takes whole numbers with an optional minus: "-1" passes, "1.5" does not.
    if (integer_value) return /^-?\d+$/.test(value)
    // The empty text needs its own test, because Number turns it into 0.
    if (float_value) return value !== '' && Number.isFinite(Number(value))
    // An empty set is allowed; otherwise each entry between commas must be listed, and a space
    // after a comma makes an entry unknown.
    if (set_value) return !value || value.split(',').every((entry) => set_value.value?.includes(entry))
    // A text parameter has no list of values and accepts anything.
    return !enum_value || !!enum_value.value?.includes(value)
  })

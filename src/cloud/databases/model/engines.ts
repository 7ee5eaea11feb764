import type {
  ByEngine,
  DatabaseEngine,
  DatabaseEngineKey,
  DatabaseResources,
} from '@/service-definitions/cloudDatabase.v1'

/** `keys`, newest first: where a record holds several, the first counts. */
export const engines = {
  mysql: { name: 'MySQL', logo: '/assets/logos/logo_mysql2x.png', keys: ['mysql84', 'mysql8', 'mysql5'] },
  postgresql: {
    name: 'PostgreSQL',
    logo: '/assets/logos/icon_postgre2x.png',
    keys: ['postgresql164', 'postgresql15', 'postgresql14'],
  },
} as const

export const versions: Record<DatabaseEngineKey, string> = {
  mysql84: '8.4',
  mysql8: '8',
  mysql5: '5',
  postgresql164: '16.4',
  postgresql15: '15',
  postgresql14: '14',
}

/** Of a service or a configuration; of one engine, or of either. */
export function engineKeyOf(record: ByEngine<object>, engine?: DatabaseEngine) {
  const keys = engine ? [...engines[engine].keys] : [...engines.mysql.keys, ...engines.postgresql.keys]
  return keys.find((key) => record[key])
}

export function enginePartOf<Part extends object>(record: ByEngine<Part>): Partial<Part> {
  const key = engineKeyOf(record)
  return (key && record[key]) ?? {}
}

export const toNumber = (value: unknown) => Number(value) || 0

/** Memory and disk in megabytes. */
export const toResources = ({ cpu_count, memory, disk_size }: DatabaseResources = {}) => ({
  cpuCount: toNumber(cpu_count),
  memorySize: toNumber(memory),
  diskSize: toNumber(disk_size),
})
export type Resources = ReturnType<typeof toResources>

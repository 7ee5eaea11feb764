/** How the newer services write a reply: what is 0, false or empty is left out, and numbers of 64 bits are texts. */

const wideNumbers: Record<string, string[]> = {
  'zorun.mailProtected': ['domain_id', 'domain_size', 'used_bytes', 'task_id', 'destination_domain_id'],
  'zorun.siteProtected.v1.webLog': ['id'],
  'zorun.siteProtected.v1.ftpLog': ['id', 'size'],
  'zorun.cloud.v1.cloud': ['memory', 'disk_size', 'disk_used'],
  'zorun.cloud.v1.mysql': ['size'],
  'zorun.cloud.v1.postgresql': ['size'],
  'zorun.customerProtected': ['code_id'],
  'zorun.llmManagerProtected': ['monthly_price_limit', 'rpm_limit', 'number_value', 'duration_milliseconds'],
  'zorun.llmManagerPublic': ['min', 'max', 'step', 'default_value'],
}

/** Absent means more than "no" here: any other value counts as compatible. */
const alwaysWritten = ['is_k8s_version_compatible']

const isRecord = (value: unknown): value is object =>
  value instanceof Object && Object.getPrototypeOf(value) === Object.prototype
const isLeftOut = (value: unknown) => !value || (Array.isArray(value) && !value.length)

/** A copy: the handler's own answer may be the provider's state. Streams and files pass as they are. */
export function asWritten(method: string, reply: unknown): unknown {
  const wide = Object.entries(wideNumbers).flatMap(([service, names]) =>
    method.startsWith(`${service}.`) ? names : [],
  )
  const written = (value: unknown): unknown => {
    if (Array.isArray(value)) return value.map(written)
    if (!isRecord(value)) return value
    const fields = Object.entries(value).filter(([name, own]) => alwaysWritten.includes(name) || !isLeftOut(own))
    return Object.fromEntries(
      fields.map(([name, own]) => [name, typeof own === 'number' && wide.includes(name) ? String(own) : written(own)]),
    )
  }
  return method.startsWith('zorun.') ? written(reply) : reply
}

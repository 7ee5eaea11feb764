const secretName = /passw|passphrase|secret|(private|access|api|secure)_?key|kubeconfig|token$/i
/** "passwordChangedAt" tells of a secret without being one. */
const momentName = /(_at|At|_date|Date)$/
const isSecretName = (name: string) => secretName.test(name) && !momentName.test(name)

/** "has_password: true" and an empty field give nothing away either. */
const isFilled = (value: unknown) => Boolean(value) && value !== true

/** The software on a server lists its fields as `{ type: 'PASSWORD', value }`. */
const marksSecret = (name: string, value: unknown) => name === 'type' && value === 'PASSWORD'

/** Whether a reply has, at any depth, a field that is named like a secret: cloud records carry keys in ordinary lists. */
export function holdsSecret(data: unknown) {
  // A list repeats its few names thousands of times: each is judged once.
  const harmless = new Set<string>()
  function holds(part: unknown): boolean {
    if (typeof part !== 'object' || part === null) return false
    if (Array.isArray(part)) return part.some(holds)
    for (const name in part) {
      const value: unknown = part[name as keyof typeof part]
      if (marksSecret(name, value) || holds(value)) return true
      if (harmless.has(name)) continue
      if (!isSecretName(name)) harmless.add(name)
      else if (isFilled(value)) return true
    }
    return false
  }
  return holds(data)
}

const secretName = /passw|passphrase|secret|(private|access|api|secure)_?key|kubeconfig|token$/i
/** "passwordChangedAt" tells of a secret without being one. */
const momentName = /(_at|At|_date|Date)$/

/** So do "has_password: true" and an empty field. */
const isSecret = (name: string, value: unknown) =>
  Boolean(value) && value !== true && secretName.test(name) && !momentName.test(name)

/** The software on a server lists its fields as `{ type: 'PASSWORD', value }`. */
const marksSecret = (name: string, value: unknown) => name === 'type' && value === 'PASSWORD'

/** Whether a reply has, at any depth, a field that is named like a secret: cloud records carry keys in ordinary lists. */
export const holdsSecret = (data: unknown): boolean =>
  typeof data === 'object' &&
  data !== null &&
  Object.entries(data).some(([name, value]) => isSecret(name, value) || marksSecret(name, value) || holdsSecret(value))

import type { GetObjectAclOutput, Grantee } from '@aws-sdk/client-s3'

const headerOf = {
  FULL_CONTROL: 'GrantFullControl',
  READ: 'GrantRead',
  READ_ACP: 'GrantReadACP',
  WRITE: undefined, // means nothing for an object
  WRITE_ACP: 'GrantWriteACP',
} as const

/** Storages that keep no rights for single objects name nobody. */
const nameOf = ({ ID, URI, EmailAddress }: Grantee) =>
  ID ? `id="${ID}"` : URI ? `uri="${URI}"` : EmailAddress && `emailAddress="${EmailAddress}"`

/** The headers that give a copy the rights of its source. None for an object that is its owner's alone, as a copy is anyway. */
export function toGrantHeaders({ Owner, Grants = [] }: GetObjectAclOutput) {
  const headers: Partial<Record<NonNullable<(typeof headerOf)[keyof typeof headerOf]>, string>> = {}
  if (Grants.every(({ Grantee }) => Grantee?.ID && Grantee.ID === Owner?.ID)) return headers
  for (const { Grantee, Permission } of Grants) {
    const header = Permission && headerOf[Permission]
    const name = Grantee && nameOf(Grantee)
    if (header && name) headers[header] = [headers[header], name].filter(Boolean).join(', ')
  }
  return headers
}

/** Some storages keep no rights for single objects, and some keys may not read them. */
export const hasNoRights = (error: unknown) =>
  [400, 403, 405, 501].includes((error as { $metadata?: { httpStatusCode?: number } }).$metadata?.httpStatusCode ?? 0)

/** Software on its way onto a server: what is asked first, and what the server's record then tells of it. */
import type {
  InstallCode,
  InstalledSoftwareInfo,
  InstallRefusal,
  SoftwareFieldValue,
  SoftwareInfo,
  VariableError,
  VpsInfo,
} from '@/service-definitions/vps.v1'
import { isEnough } from './tariffs'

type Variables = Record<string, string | undefined>

/**
 * Brings the four kinds of field to one flat shape: the `common` part of whichever kind is
 * present, with its type beside it.
 */
const fieldsOf = (software: SoftwareInfo) =>
  (software.field_data ?? []).map(({ password_field, email_field, domain_field, text_field }) => {
    // An absent kind gives undefined, which lets `??` go on to the next one. Text is what remains
    // when none of the first three is there.
    const type: SoftwareFieldValue['type'] =
      (password_field && 'PASSWORD') ?? (email_field && 'EMAIL') ?? (domain_field && 'DOMAIN') ?? 'TEXT'
    // Relies on every entry of `field_data` having one of the four kinds; one with none of them
    // would throw here.
    return { type, ...(password_field ?? email_field ?? domain_field ?? text_field)!.common }
  })

/**
 * Copies the catalogue entry and adds what was chosen for this server. Of the licences only the
 * one with `licenseId` stays, so without an id the list has no numbered licence in it.
 */
export function installed(
  software: SoftwareInfo,
  variables: Variables = {},
  licenseId?: number,
): InstalledSoftwareInfo {
  // The value given goes before the field's default, which steps in only where the variable is
  // null or undefined.
  const field_value = fieldsOf(software).map(({ type, variable, label, label_en, default_value }) => ({
    type,
    variable,
    label_ru: label,
    label_en,
    value: variables[variable] ?? default_value ?? '',
  }))
  const domain = domainOf({ field_value })
  return {
    ...software,
    status: 'INSTALLED',
    license: software.license?.filter(({ id }) => id === licenseId),
    field_value,
    address: domain ? `https://${domain}/` : undefined,
  }
}

export const domainOf = (software?: InstalledSoftwareInfo) =>
  software?.field_value?.find(({ type }) => type === 'DOMAIN')?.value ?? ''

/**
 * Told by the dot, as IPv6 addresses are normally written with colons. Only the additional
 * addresses are looked at.
 */
export const hasIpv4 = (server: VpsInfo) => !!server.additional_ip_address?.some((address) => address.includes('.'))

type Refused = InstallRefusal<InstallCode> | undefined

/**
 * Keys alone are enough, but a password that comes along with keys is still checked.
 */
export function refuseAccess({ password, ssh_keys }: { password?: string; ssh_keys?: number[] }): Refused {
  if (!password) return ssh_keys?.length ? undefined : { code: 'INVALID_SECURITY_CONFIGURATION' }
  if (password.length < 8) return { code: 'INVALID_PASSWORD' }
  // Found anywhere in the password and in either case, so "MyPassw0rd" is refused in spite of its
  // length.
  return /passw[o0]rd|qwerty|12345/i.test(password) ? { code: 'BLACKLISTED_PASSWORD' } : undefined
}

/**
 * Missing values are reported before wrong ones, so one reply never mixes the two; all fields with
 * the same fault are named together.
 */
function refuseVariables(software: SoftwareInfo, variables: Variables): Refused {
  const fields = fieldsOf(software).map((field) => ({
    ...field,
    value: variables[field.variable] ?? field.default_value ?? '',
    pattern: field.type === 'EMAIL' ? '^\\S+@\\S+\\.\\S+$' : (field.validation_regex ?? ''),
  }))
  const errors = (wrong: typeof fields, error_text_ru: string, error_text_en: string) => ({
    error: wrong.map(({ variable }): VariableError => ({ variable, error_text_ru, error_text_en })),
  })
  // Custom fields may stay unfilled as far as this check goes, but their values still meet the
  // pattern below.
  const missing = fields.filter(({ value, is_custom }) => !value && !is_custom)
  if (missing.length)
    return { code: 'SOFTWARE_VARIABLE_REQUIRED', variable_error: errors(missing, 'Заполните поле', 'Fill this in') }
  // The pattern isn't anchored here, so a `validation_regex` must bring its own ^ and $ if the
  // whole value has to match.
  const invalid = fields.filter(({ value, pattern }) => !new RegExp(pattern).test(value))
  if (invalid.length)
    return { code: 'SOFTWARE_VARIABLE_INVALID', variable_error: errors(invalid, 'Неверное значение', 'Invalid value') }
}

/**
 * The first reason found is the one returned, from the software itself through the server's
 * resources and address to the variables, which are checked last. `variables` has a default but
 * stands before `target`, so a caller without any passes undefined.
 */
export function refuseSoftware(
  software: SoftwareInfo | undefined,
  variables: Variables = {},
  target: { configuration: VpsInfo['configuration']; hasIpv4: boolean },
): Refused {
  if (!software) return { code: 'SOFTWARE_INVALID_TYPE' }
  if (!software.is_available) return { code: 'SOFTWARE_TEMPORARY_UNAVAILABLE' }
  if (!isEnough(target.configuration, software.requirements)) return { code: 'SOFTWARE_NOT_ENOUGH_RESOURCES' }
  if (software.requires_public_ip && !target.hasIpv4) return { code: 'INVALID_PARAMS' }
  return refuseVariables(software, variables)
}

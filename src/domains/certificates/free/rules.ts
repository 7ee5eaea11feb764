import { t } from '@/core/text/i18n'
import { SslStatus } from '@/service-definitions/domains.legacy'
import type { Domain } from '../../domainModel'
import { isValidWildcard } from '../../domainRules'

/** A free certificate for one name or for all subdomains. */
export enum LeInstallType {
  Common = 'le-install-type-common',
  Wildcard = 'le-install-type-wildcard',
}

/** The longest name that a certificate can be issued for. */
export const MAX_ASCII_FQDN_LENGTH = 64
const maxSubdomains = 39

const isAmong = (status: SslStatus, ...statuses: SslStatus[]) => statuses.includes(status)
const isBrought = ({ ssl_status }: { ssl_status: SslStatus }) =>
  isAmong(ssl_status, SslStatus.Set, SslStatus.SelfSignedSet)
export const hasWildcardCertificate = ({ ssl_status }: Domain) =>
  isAmong(ssl_status, SslStatus.WleSet, SslStatus.WleWait)
export const hasFreeCertificate = (domain: Domain) => domain.ssl_status !== SslStatus.None && !isBrought(domain)

/** Bought, or brought along: the back end doesn't tell which. */
export const mayHoldBought = (domain: Domain) =>
  [domain, ...domain.subdomains].some(({ ssl_status }) => ssl_status === SslStatus.Set)

/** The full names that a standard certificate can hold. */
export const namedSubdomains = ({ subdomains }: Domain) =>
  subdomains.filter(({ fqdn }) => !isValidWildcard(fqdn)).map(({ fullFqdn }) => fullFqdn)

/** Whether the order removes a certificate: any but one of its own kind that is still awaited. */
export function needsWarning(kind: LeInstallType, domain: Domain) {
  const awaited = kind === LeInstallType.Wildcard ? SslStatus.WleWait : SslStatus.LeWait
  return !isAmong(domain.ssl_status, SslStatus.None, awaited) || domain.subdomains.some(isBrought)
}

export const canBeCertified = (name: string) => !name.includes('_')

/** Why the certificate can't be issued for the chosen names. A wildcard holds all names: what was chosen before does not matter. */
export function findSelectionFault(kind: LeInstallType, names: string[]) {
  if (kind === LeInstallType.Wildcard) return undefined
  if (!names.every(canBeCertified)) return t('Выпуск сертификата на поддомен с нижним подчеркиванием невозможен')
  return names.length > maxSubdomains ? t('Максимальное количество поддоменов - 39') : undefined
}

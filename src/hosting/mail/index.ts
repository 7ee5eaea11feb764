export type { MailDomain } from './mailModel'
export { useMailDomainsStore } from './mailDomainsStore'

export { useMailDomainsStore, type MailDomain } from './mailDomainsStore'

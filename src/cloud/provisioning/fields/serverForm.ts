/** What a screen that shows software fields tells their domain pickers. */
import { inject, provide } from 'vue'
import type { VpsInfo } from '@/service-definitions/vps.v1'
import type { SoftwareField } from '../software'

/** A domain that is fit, or has not been checked, has none. */
export type DomainCheckStatus = 'Invalid' | 'NotRegistered' | 'WrongNsRecord' | 'NotDelegated' | 'IsNew'

interface ServerForm {
  /** The customer is about to leave to add a domain for this field: time to save the form. */
  beforeAction?: (field: SoftwareField) => void
  /** The server that is being reinstalled. */
  vps?: () => Pick<VpsInfo, 'software_domain' | 'technical_domain'>
}

export function provideServerForm({ beforeAction, vps }: ServerForm) {
  provide('beforeAction', beforeAction)
  provide('vps', vps)
  provide('domainStatusCache', new Map())
}

export const useServerForm = () => ({
  beforeAction: inject<ServerForm['beforeAction']>('beforeAction', undefined),
  vps: inject<ServerForm['vps']>('vps', undefined),
  /** By the domain's id. */
  domainStatusCache: inject<Map<string, DomainCheckStatus> | undefined>('domainStatusCache', undefined),
})

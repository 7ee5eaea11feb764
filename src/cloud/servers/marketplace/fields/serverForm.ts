/** What a screen that shows software fields tells their domain pickers. */
import { computed, inject, provide, reactive } from 'vue'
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

/** While `isCheckingDomain`, the verdict on a chosen domain is still out: the form must wait for it. */
export function provideServerForm({ beforeAction, vps }: ServerForm) {
  provide('beforeAction', beforeAction)
  provide('vps', vps)
  provide('domainStatusCache', new Map())
  const checkedVariables = reactive(new Set<string>())
  provide('checkedVariables', checkedVariables)
  return { isCheckingDomain: computed(() => checkedVariables.size > 0) }
}

export const useServerForm = () => ({
  beforeAction: inject<ServerForm['beforeAction']>('beforeAction', undefined),
  vps: inject<ServerForm['vps']>('vps', undefined),
  /** By the domain's id. */
  domainStatusCache: inject<Map<string, DomainCheckStatus> | undefined>('domainStatusCache', undefined),
  /** Those whose domain is being checked right now. */
  checkedVariables: inject('checkedVariables', () => reactive(new Set<string>()), true),
})

import type { K8sServiceStatus } from '@/service-definitions/k8s.v1'
import { worldState } from '../../server/world'

/** The control `k8sStatus` changes it. */
export const serviceStatus = worldState((): K8sServiceStatus => ({}))

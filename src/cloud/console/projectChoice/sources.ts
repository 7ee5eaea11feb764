/** The kind of record behind each key of a `source`. */
export const sourceKinds = { cloud: 'CLOUD', vps: 'VPS', cluster: 'K8S', balancer: 'LB', registry: 'REGISTRY' } as const

export type SourceKey = keyof typeof sourceKinds
export type Movable = { id: string; project_id?: string; display_name?: string; name?: string }

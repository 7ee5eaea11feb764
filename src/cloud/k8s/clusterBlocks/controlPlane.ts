import type { ControlPlaneChoice, MasterNodeConfig } from '@/service-definitions/k8s.v1'

/** A configuration by its name, with the size of its master nodes. */
export interface ControlPlane extends ControlPlaneChoice {
  name: string
}

export const withPreset = (name: string, preset?: string): ControlPlane => ({
  name,
  control_plane_configuration_preset_name: preset,
})

export const withCustomNode = (name: string, { cpu, memory_mb }: MasterNodeConfig): ControlPlane => ({
  name,
  control_plane_node_config: { cpu, memory_mb },
})

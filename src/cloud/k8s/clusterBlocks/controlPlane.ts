import { t } from '@/core/text/i18n'
import type { ControlPlaneChoice, ControlPlanePreset, MasterNodeConfig } from '@/service-definitions/k8s.v1'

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

/** The badge beside a promotional price. */
export const promoBadge = (preset?: ControlPlanePreset) =>
  preset?.is_promo && {
    badge: t('Промо-цена'),
    badgeText: t('Действует только для этой конфигурации: позже стоимость изменится.'),
  }

import type { Service } from '@/service-definitions/cloud.v1'

/** It runs, and nothing keeps its settings from being changed. */
export const isManageable = ({ status, manage_enabled, migrating, unblocking, restoring }: Service) =>
  status === 'RUNNING' && !!manage_enabled && !migrating && !unblocking && !restoring

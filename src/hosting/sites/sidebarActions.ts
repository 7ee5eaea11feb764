/** Which of the section's own switches an account has. */
import { isFeatureEnabled } from '@/core/features'
import type { CustomerModel } from '@/session/customerModel'

/** The switch that keeps the PHP sessions of all sites in Redis. */
export const hasGlobalRedisSwitch = (customer: CustomerModel) =>
  isFeatureEnabled('redis-sessions') &&
  ((customer.isHostingGroup() && !customer.isFreeHosting()) || customer.isDedicatedServer())

export const hasTerminal = (customer: CustomerModel) =>
  customer.isHostingTerminalAvailable() && customer.isSshAvailable()

/*
 * Sets the sizes, limits and linear price of network drives, and builds from them the
 * configuration on offer, priced for a drive of size 1.
 */
import type { ServiceConfiguration } from '@/service-definitions/cloud.v1'
import { kopecks } from './account'

export const driveSizes = { min_size: 10, max_size: 2_000, step_size: 10 }
export const driveLimits = { count: 20, mountsPerServer: 5, totalSize: 5_000 }

/**
 * Both prices are linear in the size: 100 costs 1200 a month.
 */
export const drivePrices = (size: number) => ({ price_day: kopecks(size * 0.4), price_month: size * 12 })

export const driveConfiguration: ServiceConfiguration = {
  id: 'ru1_network_drive_nvme_v1',
  type: 'NETWORK_DRIVE',
  region: 'ru1',
  ...drivePrices(1),
  network_drive: { ...driveSizes, storage_class: 'NVME' },
}

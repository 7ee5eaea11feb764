import { createServiceClient } from '@/core/transport/clients'
import { freshReadOptions } from '@/core/transport/requestPresets'
import { SoftwareLicenseServiceHttpClient, type SoftwareLicense } from '@/service-definitions/vps.v1'
import type { Cost } from '@/uikit/text/prices'
import { getConfigurationPrice } from './software'

/** As it is sold now. */
export const readLicence = async (license_id: number) =>
  (await createServiceClient(SoftwareLicenseServiceHttpClient).getLicenseInfo({ license_id }, freshReadOptions()))
    .license

/** What is paid by the month is charged at once. */
export function licenceCost(licence?: SoftwareLicense): Cost {
  const month = getConfigurationPrice(licence, 'month')
  return getConfigurationPrice(licence, 'day') || !month
    ? { day: getConfigurationPrice(licence, 'day') }
    : { now: month }
}

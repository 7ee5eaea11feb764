import { createServiceClient } from '@/core/transport/clients'
import { freshReadOptions } from '@/core/transport/requestPresets'
import { ManageServiceHttpClient } from '@/service-definitions/vps.v1'

/** As it is now; nothing where it is gone or can't be had. */
export const findServer = (id: string) =>
  createServiceClient(ManageServiceHttpClient)
    .getInfo({ id }, freshReadOptions())
    .then(
      ({ vps }) => vps,
      () => undefined,
    )

import { createServiceClient } from '@/core/transport/clients'
import { freshReadOptions } from '@/core/transport/requestPresets'
import { ManageServiceHttpClient } from '@/service-definitions/vps.v1'

/** The server as it is now. Undefined when it is gone or can't be read. */
export const findServer = (id: string) =>
  createServiceClient(ManageServiceHttpClient)
    .getInfo({ id }, freshReadOptions())
    .then(
      ({ vps }) => vps,
      () => undefined,
    )

/** What the settings ask of the back end. Each throws its refusal, and tells lists and sidebar of its success. */
import { CUSTOM_CONFIGURATION_ID, sizesOf } from '@/cloud/provisioning'
import { useEventBus, useGlobalEvents } from '@/core/async/buses'
import { isAbortError, RequestError } from '@/core/errors/errors'
import { RefusalError } from '@/core/errors/refusals'
import { createServiceClient } from '@/core/transport/clients'
import { freshReadOptions } from '@/core/transport/requestPresets'
import {
  ManageServiceHttpClient,
  type IpAction,
  type ReinstallRequest,
  type VariableError,
  type VpsConfiguration,
  type VpsInfo,
  type VpsStatus,
} from '@/service-definitions/vps.v1'
import { vpsRefusals } from '../refusals'

const service = () => createServiceClient(ManageServiceHttpClient)

function announced(server: VpsInfo) {
  useGlobalEvents().emit('vps.update', { id: server.id })
  return server
}

/** Where only the reply was lost, the server is at work already, and the order must not be given again. */
async function unlessUnderWay(failure: unknown, id: string, status: VpsStatus) {
  if (!(failure instanceof RequestError) || isAbortError(failure)) throw failure
  const reply = await service()
    .getInfo({ id }, freshReadOptions())
    .catch(() => undefined)
  if (reply?.vps?.status !== status) throw failure
  return { vps: reply.vps, error: undefined }
}

export async function unarchive({ id }: VpsInfo) {
  const { vps, error } = await service().unarchive({ id })
  if (!vps) throw new RefusalError(error)
  return announced(vps)
}

export class VariablesRefusal extends RefusalError {
  readonly variables: VariableError[]
  constructor(variables: VariableError[]) {
    super('SOFTWARE_VARIABLE_INVALID', vpsRefusals.reinstall(false))
    this.variables = variables
  }
}

export async function reinstall(request: ReinstallRequest, { lacksAddress }: { lacksAddress: boolean }) {
  const { vps, error } = await service()
    .reinstall(request)
    .catch((failure) => unlessUnderWay(failure, request.id, 'REINSTALLING'))
  if (vps) return announced(vps)
  const variables = error?.variable_error?.error
  throw variables?.length
    ? new VariablesRefusal(variables)
    : new RefusalError(error, vpsRefusals.reinstall(lacksAddress))
}

export async function changeConfiguration({ id }: VpsInfo, configuration: VpsConfiguration) {
  const choice =
    configuration.id === CUSTOM_CONFIGURATION_ID
      ? { configuration_params: sizesOf(configuration) }
      : { configuration_id: configuration.id }
  const { vps, error } = await service()
    .changeConfiguration({ id, ...choice })
    .catch((failure) => unlessUnderWay(failure, id, 'RECONFIGURING'))
  if (!vps) throw new RefusalError(error, vpsRefusals.changeConfiguration())
  return announced(vps)
}

/** Where the system inside could not take the change, it counts all the same, and `keyToAdd` is the customer's to put in. */
export async function changeSshAccess(server: VpsInfo, zorun_ssh_access_allowed: boolean) {
  const { vps, error } = await service().changeSshAccess({ id: server.id, zorun_ssh_access_allowed })
  if (error?.code === 'GUEST_OS_ERROR')
    return {
      vps: { ...server, zorun_ssh_access_allowed },
      keyToAdd: zorun_ssh_access_allowed ? error.extra : undefined,
    }
  if (!vps) throw new RefusalError(error)
  return { vps: announced(vps) }
}

export async function resetPassword({ id }: VpsInfo) {
  const { vps, error } = await service().resetPassword({ id })
  if (!vps) throw new RefusalError(error, vpsRefusals.resetPassword())
  return announced(vps)
}

/** Never throws: a request that fails counts as refused. */
export async function tryToReboot({ id }: VpsInfo) {
  const reply = await service()
    .rebootVps({ id })
    .catch(() => undefined)
  if (reply?.vps) announced(reply.vps)
  return Boolean(reply?.vps)
}

export async function removeServer({ id }: VpsInfo, ip_action: IpAction) {
  let wasGone = false
  try {
    const { vps, error } = await service().removeVps({ id, ip_action })
    if (!vps) throw new RefusalError(error, vpsRefusals.remove())
  } catch (error) {
    wasGone = error instanceof RequestError && error.status === 404
    if (!wasGone) throw error
  }
  useEventBus().emit('restart:terminal')
  useGlobalEvents().emit('vps.remove', { id })
  return { wasGone }
}

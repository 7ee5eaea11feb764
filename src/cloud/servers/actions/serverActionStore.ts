import { useEventBus, useGlobalEvents } from '@/core/async/buses'
import { attempt, outcomeOf } from '@/core/changes/outcome'
import { accept, ifNotFound, isRefusal, RefusalError, type RefusalTable } from '@/core/errors/refusals'
import { createServiceClient } from '@/core/transport/clients'
import { freshReadOptions } from '@/core/transport/requestPresets'
import {
  ManageServiceHttpClient,
  SoftwareLicenseServiceHttpClient,
  type InsufficientFunds,
  type IpAction,
  type ReinstallRequest,
  type VariableError,
  type VpsConfiguration,
  type VpsInfo,
  type VpsReply,
} from '@/service-definitions/vps.v1'
import { defineTopicStore } from '@/session/topicStore'
import type { Destination } from '@/uikit/browser/windows'
import { CUSTOM_CONFIGURATION_ID } from '../configurations/configurations'
import { isSameConfiguration, sizesOf } from '../configurations/matching'
import { vpsRefusals } from '../refusals'

/** Stands for the code of a refused licence change that a payment would help. */
export const NEED_PAYMENT = 'NEED_PAYMENT'

export class VariablesRefusal extends RefusalError {
  readonly variables: VariableError[]
  constructor(variables: VariableError[]) {
    super('SOFTWARE_VARIABLE_INVALID', vpsRefusals.reinstall(false))
    this.variables = variables
  }
}

export class ShortOfFunds extends RefusalError {
  readonly neededBalance: number | undefined
  constructor({ needed_balance }: InsufficientFunds) {
    super('INSUFFICIENT_FUNDS')
    this.neededBalance = needed_balance
  }
}

/** Once these are over, a server's record doesn't tell whether they have happened. */
export type TracelessAction = 'restart' | 'resetPassword' | 'reinstall'
/** A later press is a new wish rather than a second try. */
const doubtLifetime = 15 * 60_000

/** What can be done with a server. The records themselves belong to the list and the page, which hear "vps.update". */
export const useServerActionStore = defineTopicStore('servers', (topic) => {
  const manage = createServiceClient(ManageServiceHttpClient)

  /** Announced whatever the outcome: a refusal hints at an old record, and a failure may be only a lost reply. */
  const announced = <Reply>(id: string, request: Promise<Reply>) =>
    topic.unlessLeft(request).finally(() => useGlobalEvents().emit('vps.update', { id }))

  const read = async (id: string) => (await manage.getInfo({ id }, freshReadOptions())).vps

  /**
   * What can't be sent twice: if only the reply was lost, the record may show that it was done, unless it read so `before`.
   */
  const attemptOnce = (before: VpsInfo, send: () => Promise<VpsInfo>, isDone: (vps: VpsInfo) => boolean) =>
    attempt(send, {
      async done() {
        const vps = !isDone(before) && (await read(before.id))
        return vps && isDone(vps) && vps
      },
    })

  const change = (id: string, request: Promise<VpsReply<string>>, refusals?: RefusalTable<string>) =>
    accept(announced(id, request), 'vps', refusals)

  /** Where the server's agent is silent, the customer has to add `manualKey` by hand. */
  async function setFileManagerAccess(id: string, isAllowed: boolean): Promise<{ vps?: VpsInfo; manualKey?: string }> {
    const request = manage.changeSshAccess({ id, zorun_ssh_access_allowed: isAllowed })
    try {
      return { vps: await change(id, request, vpsRefusals.power()) }
    } catch (failure) {
      const manualKey = isAllowed && isRefusal(failure, 'GUEST_OS_ERROR') && (await request).error?.extra
      if (manualKey) return { manualKey }
      throw failure
    }
  }

  async function findFileManager(id: string): Promise<Destination> {
    const credentials = await accept(manage.getFileManagerSettings({ id }), 'credentials', vpsRefusals.fileManager())
    const { type, path, host, connection_id, user } = credentials
    return { address: `/fm/${JSON.stringify({ type, path, host, server_id: connection_id, user })}` }
  }

  /** When an action of a server last went unanswered. */
  const doubts = topic.state(() => new Map<string, number>())
  const isInDoubt = (id: string, action: TracelessAction) =>
    Date.now() - (doubts.value.get(`${action} ${id}`) ?? 0) < doubtLifetime

  async function notingDoubt(id: string, action: TracelessAction, changing: Promise<VpsInfo>) {
    const vps = await changing.catch((failure: unknown) => {
      if (outcomeOf(failure) === 'unknown') doubts.value.set(`${action} ${id}`, Date.now())
      throw failure
    })
    doubts.value.delete(`${action} ${id}`)
    return vps
  }

  const isRestarting = ({ status }: VpsInfo) => status === 'RESTARTING'
  function restart(vps: VpsInfo, isForced: boolean) {
    const { id } = vps
    const send = () => change(id, isForced ? manage.resetVps({ id }) : manage.rebootVps({ id }), vpsRefusals.power())
    return notingDoubt(id, 'restart', attemptOnce(vps, send, isRestarting))
  }

  function setRescue(vps: VpsInfo, isOn: boolean) {
    const { id } = vps
    const send = () => change(id, isOn ? manage.startRescue({ id }) : manage.stopRescue({ id }), vpsRefusals.power())
    return attemptOnce(vps, send, (newest) => isRestarting(newest) || !!newest.rescue_mode === isOn)
  }

  function changeLicense(vps_id: string, license_id: number, new_license_id: number) {
    const service = createServiceClient(SoftwareLicenseServiceHttpClient)
    const send = () =>
      accept(announced(vps_id, service.changeLicensePlan({ vps_id, license_id, new_license_id })), 'license', (error) =>
        error?.insufficient_funds_error
          ? new RefusalError(NEED_PAYMENT)
          : new RefusalError(error, vpsRefusals.changeLicense()),
      )
    return attempt(send, {
      done: async () => (await read(vps_id))?.software?.license?.find(({ id }) => id === new_license_id),
    })
  }

  /** `lacksAddress`: see the refusals. */
  function reinstall(request: ReinstallRequest, before: VpsInfo, lacksAddress: boolean) {
    const { id, software: old } = before
    const wanted = request.software.id
    const send = () =>
      accept(announced(id, manage.reinstall(request)), 'vps', (error) => {
        const variables = error?.variable_error?.error
        if (variables?.length) return new VariablesRefusal(variables)
        return error?.insufficient_funds_error
          ? new ShortOfFunds(error.insufficient_funds_error)
          : new RefusalError(error, vpsRefusals.reinstall(lacksAddress))
      })
    const isDone = ({ status, software }: VpsInfo) =>
      software?.id === wanted && (status === 'REINSTALLING' || old?.id !== wanted)
    return notingDoubt(id, 'reinstall', attemptOnce(before, send, isDone))
  }

  function changeConfiguration(before: VpsInfo, wanted: VpsConfiguration) {
    const { id } = before
    const choice =
      wanted.id === CUSTOM_CONFIGURATION_ID
        ? { configuration_params: sizesOf(wanted) }
        : { configuration_id: wanted.id }
    const send = () => change(id, manage.changeConfiguration({ id, ...choice }), vpsRefusals.changeConfiguration())
    return attemptOnce(
      before,
      send,
      ({ status, configuration }) => status === 'RECONFIGURING' || isSameConfiguration(configuration, wanted),
    )
  }

  const start = ({ id, archived }: VpsInfo) =>
    change(id, archived ? manage.unarchive({ id }) : manage.startVps({ id }), vpsRefusals.start())

  const stop = (id: string, force: boolean) => change(id, manage.stopVps({ id, force }), vpsRefusals.power())

  const rename = (id: string, names: { display_name: string; description: string }) =>
    change(id, manage.updateInfo({ id, ...names }), vpsRefusals.updateInfo())

  async function remove(id: string, ip_action: IpAction) {
    await accept(manage.removeVps({ id, ip_action }), 'vps', vpsRefusals.remove()).catch(ifNotFound())
    useEventBus().emit('restart:terminal')
    useGlobalEvents().emit('vps.remove', { id })
  }

  return {
    read,
    start,
    stop,
    restart,
    setRescue,
    rename,
    resetPassword: (id: string) =>
      notingDoubt(id, 'resetPassword', change(id, manage.resetPassword({ id }), vpsRefusals.resetPassword())),
    isInDoubt,
    reinstall,
    changeConfiguration,
    remove,
    setFileManagerAccess,
    findFileManager,
    changeLicense,
  }
})

import { useEventBus, useGlobalEvents } from '@/core/async/buses'
import { isNotFound } from '@/core/errors/errors'
import { isUnanswered, unlessDone } from '@/core/errors/lostReply'
import { accept, isRefusal, RefusalError, type RefusalTable } from '@/core/errors/refusals'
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
  type VpsStatus,
} from '@/service-definitions/vps.v1'
import { defineTopicStore } from '@/session/topicStore'
import type { Destination } from '@/uikit/browser/windows'
import { CUSTOM_CONFIGURATION_ID } from '../order/configurations'
import { haveSameSizes, sizesOf } from '../order/matching'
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

  const read = async (id: string) => (await topic.unlessLeft(manage.getInfo({ id }, freshReadOptions()))).vps

  /** Where only the reply was lost, the record shows the change already, and the order must not be given again. */
  const unlessShown = (id: string, isDone: (vps: VpsInfo) => boolean) =>
    unlessDone(async () => {
      const vps = await read(id)
      return vps && isDone(vps) && vps
    })
  const isUnderWay =
    (...signs: VpsStatus[]) =>
    ({ status }: VpsInfo) =>
      !!status && signs.includes(status)

  function change(
    id: string,
    request: Promise<VpsReply<string>>,
    refusals?: RefusalTable<string>,
    isDone?: (vps: VpsInfo) => boolean,
  ) {
    const changed = accept(announced(id, request), 'vps', refusals)
    return isDone ? changed.catch(unlessShown(id, isDone)) : changed
  }

  /** Where the server's agent is silent, the customer has to add `manualKey` by hand. */
  async function setFileManagerAccess(id: string, isAllowed: boolean): Promise<{ vps?: VpsInfo; manualKey?: string }> {
    const request = manage.changeSshAccess({ id, zorun_ssh_access_allowed: isAllowed })
    const isDone = (vps: VpsInfo) => !!vps.zorun_ssh_access_allowed === isAllowed
    try {
      return { vps: await change(id, request, vpsRefusals.power(), isDone) }
    } catch (failure) {
      const manualKey = isAllowed && isRefusal(failure, 'GUEST_OS_ERROR') && (await request).error?.extra
      if (manualKey) return { manualKey }
      throw failure
    }
  }

  async function findFileManager(id: string): Promise<Destination> {
    const credentials = await accept(
      topic.unlessLeft(manage.getFileManagerSettings({ id })),
      'credentials',
      vpsRefusals.fileManager(),
    )
    const { type, path, host, connection_id, user } = credentials
    return { address: `/fm/${JSON.stringify({ type, path, host, server_id: connection_id, user })}` }
  }

  /** When an action of a server last went unanswered. */
  const doubts = topic.state(() => new Map<string, number>())
  const isInDoubt = (id: string, action: TracelessAction) =>
    Date.now() - (doubts.value.get(`${action} ${id}`) ?? 0) < doubtLifetime

  async function notingDoubt(id: string, action: TracelessAction, changing: Promise<VpsInfo>) {
    const vps = await changing.catch((failure: unknown) => {
      if (isUnanswered(failure)) doubts.value.set(`${action} ${id}`, Date.now())
      throw failure
    })
    doubts.value.delete(`${action} ${id}`)
    return vps
  }

  function restart({ id, status }: VpsInfo, isForced: boolean) {
    const request = isForced ? manage.resetVps({ id }) : manage.rebootVps({ id })
    // A restart that ran before is no sign of this one.
    const isDone = status === 'RESTARTING' ? undefined : isUnderWay('RESTARTING')
    return notingDoubt(id, 'restart', change(id, request, vpsRefusals.power(), isDone))
  }

  /** Only a server that isn't restarting can be asked for it. */
  function setRescue(id: string, isOn: boolean) {
    const request = isOn ? manage.startRescue({ id }) : manage.stopRescue({ id })
    const isDone = ({ status, rescue_mode }: VpsInfo) => status === 'RESTARTING' || !!rescue_mode === isOn
    return change(id, request, vpsRefusals.power(), isDone)
  }

  async function changeLicense(vps_id: string, license_id: number, new_license_id: number) {
    const service = createServiceClient(SoftwareLicenseServiceHttpClient)
    async function findChanged() {
      const { vps } = await manage.getInfo({ id: vps_id }, freshReadOptions())
      const license = vps?.software?.license?.find(({ id }) => id === new_license_id)
      return license
    }
    const request = service.changeLicensePlan({ vps_id, license_id, new_license_id })
    return accept(announced(vps_id, request), 'license', (error) =>
      error?.insufficient_funds_error
        ? new RefusalError(NEED_PAYMENT)
        : new RefusalError(error, vpsRefusals.changeLicense()),
    ).catch(unlessDone(findChanged))
  }

  function sendReinstall(request: ReinstallRequest, { software: old }: VpsInfo, lacksAddress: boolean) {
    const { id, software: wanted } = request
    const hasWanted = ({ software }: VpsInfo) => old?.id !== wanted.id && software?.id === wanted.id
    const isDone = (newest: VpsInfo) => newest.status === 'REINSTALLING' || hasWanted(newest)
    return accept(announced(id, manage.reinstall(request)), 'vps', (error) => {
      const variables = error?.variable_error?.error
      if (variables?.length) return new VariablesRefusal(variables)
      return error?.insufficient_funds_error
        ? new ShortOfFunds(error.insufficient_funds_error)
        : new RefusalError(error, vpsRefusals.reinstall(lacksAddress))
    }).catch(unlessShown(id, isDone))
  }

  /** `lacksAddress`: see the refusals. */
  const reinstall = (request: ReinstallRequest, vps: VpsInfo, lacksAddress: boolean) =>
    notingDoubt(vps.id, 'reinstall', sendReinstall(request, vps, lacksAddress))

  function changeConfiguration(vps: VpsInfo, wanted: VpsConfiguration) {
    const { id } = vps
    const choice =
      wanted.id === CUSTOM_CONFIGURATION_ID
        ? { configuration_params: sizesOf(wanted) }
        : { configuration_id: wanted.id }
    const hasWanted = ({ configuration }: VpsInfo) => haveSameSizes(configuration, wanted)
    // It may be over before its reply is given up.
    const isDone = (newest: VpsInfo) => newest.status === 'RECONFIGURING' || (!hasWanted(vps) && hasWanted(newest))
    return change(id, manage.changeConfiguration({ id, ...choice }), vpsRefusals.changeConfiguration(), isDone)
  }

  function start({ id, archived }: VpsInfo) {
    if (!archived) return change(id, manage.startVps({ id }), vpsRefusals.start(), isUnderWay('STARTING', 'RUNNING'))
    const isDone = (vps: VpsInfo) => !!vps.unarchiving || !vps.archived
    return change(id, manage.unarchive({ id }), vpsRefusals.start(), isDone)
  }

  const stop = (id: string, force: boolean) =>
    change(id, manage.stopVps({ id, force }), vpsRefusals.power(), isUnderWay('STOPPING', 'STOPPED'))

  function rename(id: string, names: { display_name: string; description: string }) {
    const isDone = ({ display_name, description = '' }: VpsInfo) =>
      display_name === names.display_name && description === names.description
    return change(id, manage.updateInfo({ id, ...names }), vpsRefusals.updateInfo(), isDone)
  }

  const isGone = (id: string) =>
    topic.unlessLeft(manage.getInfo({ id }, freshReadOptions())).then(() => false, isNotFound)

  async function remove(id: string, ip_action: IpAction) {
    let wasGone = false
    try {
      await accept(topic.unlessLeft(manage.removeVps({ id, ip_action })), 'vps', vpsRefusals.remove())
    } catch (error) {
      wasGone = isNotFound(error)
      const isReplyLost = !wasGone && isUnanswered(error) && (await isGone(id))
      if (!wasGone && !isReplyLost) throw error
    }
    useEventBus().emit('restart:terminal')
    useGlobalEvents().emit('vps.remove', { id })
    return { wasGone }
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

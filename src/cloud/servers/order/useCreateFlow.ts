import { until } from '@vueuse/core'
import { computed, type Ref } from 'vue'
import { useRouter } from 'vue-router'
import { useCloudOrder } from '@/cloud/console'
import { findFreeDrive, useVpsNetworkStore } from '@/cloud/network'
import { useEventBus, useGlobalEvents } from '@/core/async/buses'
import { attempt } from '@/core/changes/outcome'
import { AppError } from '@/core/errors/errors'
import { ifNotFound } from '@/core/errors/refusals'
import { t } from '@/core/text/i18n'
import type { Service } from '@/service-definitions/cloud.v1'
import type { VpsConfiguration, VpsInfo } from '@/service-definitions/vps.v1'
import { useCustomerStore } from '@/session/customer'
import { GoalTracker } from '@/shell/statistics/metrics'
import { showNotification } from '@/uikit/feedback/notifications'
import { useForm } from '@/uikit/fields/useForm'
import { showVariableErrors } from '../marketplace/fields/variables'
import { processSoftwareVariables } from '../marketplace/software'
import { useVpsListStore } from '../vpsListStore'
import { useVpsStore } from '../vpsStore'
import { getSpecsInfo } from '../configurations/configurations'
import { explainFailure, paymentFor } from './createFailures'
import type { Draft } from './draft'
import { takenDriveText, toDriveItem } from './driveItems'
import { backendGroup } from '../configurations/matching'
import { ExternalIpOption, ordersIpv4, privateInterfaces, publicInterfaces } from './networkChoice'
import { costOf, paidItems } from './priceItems'
import { VpsSourceType, type CreateVpsInput } from './serverOrder'
import { accessInfoOf, CreateVpsRefusal, singleServerOrder } from './singleServerOrder'
import { rememberSshKeys } from './useEntry'
import type { PrivateNetworkChoice } from './usePrivateNetwork'
import { sourceOf, type Selection } from './useSelection'

/** The draft as it stood when the button was pressed. */
type Ordered = Draft & { configuration: VpsConfiguration }

/** What the create button does. */
export function useCreateFlow(
  draft: Draft,
  selection: Selection,
  privateNetwork: PrivateNetworkChoice,
  isCheckingDomain: Ref<boolean>,
) {
  const router = useRouter()
  const vpsStore = useVpsStore()
  const networkStore = useVpsNetworkStore()
  const customerStore = useCustomerStore()
  const sendOnce = singleServerOrder()
  const items = computed(() => paidItems(draft, selection.configuration, networkStore.networkPricing))

  async function toInput(ordered: Ordered): Promise<CreateVpsInput> {
    const { software, snapshot, image } = sourceOf(ordered)
    const reserver = { reserveDomain: vpsStore.reserveVpsSubdomain }
    return {
      configuration: ordered.configuration,
      configuration_group: backendGroup(ordered.group),
      region: ordered.regionId,
      software: software && {
        id: software.id ?? 0,
        variables: await processSoftwareVariables(software, ordered.variables, reserver),
      },
      license_id: software?.license_info?.id,
      snapshot,
      image,
      display_name: ordered.name.trim(),
      password: ordered.password.trim(),
      ssh_keys: ordered.sshKeys.map(({ id }) => id),
      zorun_ssh_access_allowed: ordered.fmAccessIsEnabled,
      project_id: ordered.projectId,
      ui_pinned: ordered.isPinned,
      network_interfaces: [...privateInterfaces(ordered), ...publicInterfaces(ordered.externalIp)],
      disk_configuration: ordered.drives.map(({ id }) => ({ network_disk: { uuid: id } })),
    }
  }

  /** Also for a customer who has left the page meanwhile: the server's page will still show the password. */
  function announce(server: VpsInfo, { configuration, password }: CreateVpsInput, isFirst: boolean) {
    GoalTracker.reachGoal(isFirst ? 'first-vps-created' : 'vps-created', {
      type: 'vps',
      subtype: server.software?.slug,
    })
    GoalTracker.reachGoal('vps-create-button', { plan_id: configuration.name, plan_name: getSpecsInfo(configuration) })
    for (const { goal, subGoal } of draft.pendingGoals.splice(0)) GoalTracker.reachGoal(goal, { subGoal })
    vpsStore.vpsCreateViewData = useVpsListStore().resumeVpsSoftwareInstallation = undefined
    vpsStore.newServerAccessInfo = accessInfoOf(server, password)
    useEventBus().emit('restart:terminal')
    useGlobalEvents().emit('vps.create', { id: server.id })
  }

  /** The drives' prices are part of the server's. A drive that has been taken stops the order, which may be for its sake. */
  async function reloadDrives() {
    const newest = await Promise.all(draft.drives.map(({ id }) => findFreeDrive(id).catch(ifNotFound<Service>())))
    const taken = draft.drives.find((_, index) => !newest[index])
    draft.drives = newest.flatMap((drive) => (drive ? toDriveItem(drive) : []))
    if (taken) throw new AppError(takenDriveText(taken))
  }

  const failure = explainFailure().message
  const order = useCloudOrder({
    /** A domain that is typed whole is chosen by the press itself, and the verdict on it is still out. */
    async before() {
      await until(isCheckingDomain).toBe(false)
      return form.check()
    },
    freeDaysAlert: () => t('Чтобы создать сервер, необходимо <b>подтвердить отмену бесплатного периода</b>.'),
    request: () => attempt(() => toInput({ ...draft, configuration: selection.configuration! }), { failure }),
    price: () => costOf(items.value),
    reloadPrice: () =>
      Promise.all([
        selection.reloadPrice(),
        ordersIpv4(draft.externalIp) && networkStore.resources.pricing.ensureFresh(),
        reloadDrives(),
      ]),
    toPay: (refusal) => paymentFor((refusal as CreateVpsRefusal).details?.insufficient_funds_error),
    async send(input) {
      const isFirst = !customerStore.customer.isVpsCreated()
      rememberSshKeys(input.ssh_keys ?? [])
      const server = await sendOnce(input)
      announce(server, input, isFirst)
      return server
    },
    success: () => t('Запущено создание VPS'),
    accepted: (server) => router.push(`/cloud/servers/${encodeURIComponent(server.slug)}`),
  })

  function showRefusal({ details }: CreateVpsRefusal) {
    if (details?.code === 'ADDRESS_NOT_OWNED') {
      draft.externalIp = ExternalIpOption.NewIpv4
      const message = t('Не удалось выдать выбранный IP. Тип сети переключён на новый внешний IPv4')
      showNotification({ type: 'warning', message })
      return privateNetwork.loadInfo()
    }
    if (!showVariableErrors(form, details?.variable_error?.error)) throw explainFailure(details)
  }

  const form = useForm(() =>
    order.place().catch((error: unknown) => {
      if (error instanceof CreateVpsRefusal) return showRefusal(error)
      throw error
    }),
  )

  const canOrder = computed(() => !!selection.configuration && !selection.isPricing && !privateNetwork.isPreparing)

  async function create() {
    if (order.isLocked || !canOrder.value) return
    if (Object.values(sourceOf(draft)).some(Boolean)) return form.submit()
    const message = {
      [VpsSourceType.Software]: t('Необходимо выбрать ПО'),
      [VpsSourceType.Snapshot]: t('Необходимо выбрать снапшот'),
      [VpsSourceType.Image]: t('Необходимо выбрать образ'),
    }[draft.sourceType]
    window.scrollTo({ top: 0 })
    showNotification({ type: 'error', message })
  }

  return { form, items, canOrder, isCreating: computed(() => order.isLocked), create }
}

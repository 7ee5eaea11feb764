import { computed, onMounted, reactive, ref, watch } from 'vue'
import { ifSoon } from '@/core/async/ifSoon'
import { latest } from '@/core/async/latest'
import { generateTicketLink } from '@/core/links/ticketLink'
import { escapeHtml } from '@/core/text/html'
import { t } from '@/core/text/i18n'
import { freshReadOptions } from '@/core/transport/requestPresets'
import type { VpsConfiguration, VpsInfo } from '@/service-definitions/vps.v1'
import { showNotification } from '@/uikit/feedback/notifications'
import { getSpecsInfo, VpsConfigurationGroup } from '../../configurations/configurations'
import { fits, isSameConfiguration, offeredConfigurations, sizesOf } from '../../configurations/matching'
import { useVpsConfigurator } from '../../configurations/useVpsConfigurator'
import { useVpsStore } from '../../vpsStore'

const { Standard, CustomStandard } = VpsConfigurationGroup

/** The configuration that a server is to move to: one of a group's list, or that of the sliders. */
export function useConfigurationChoice(server: () => VpsInfo) {
  const vpsStore = useVpsStore()
  const configurator = useVpsConfigurator()
  const current = computed(() => server().configuration ?? {})
  const ownGroup = computed(() => current.value.group || Standard)

  const group = ref<string>(current.value.configurable ? CustomStandard : ownGroup.value)
  const isCustom = computed(() => group.value === CustomStandard)
  const listOf = (groupId: string) => offeredConfigurations(vpsStore.configurations, server().region ?? '', groupId)
  const list = computed(() => listOf(group.value))

  const shrinksDisk = (other: VpsConfiguration) => !fits(other, { disk_size: current.value.disk_size })
  const isDisabled = (other: VpsConfiguration) => other.id === current.value.id || shrinksDisk(other)

  const pickedId = ref<string>()
  watch(group, () => (pickedId.value = undefined))
  const chosen = computed({
    get(): VpsConfiguration | undefined {
      if (isCustom.value) return configurator.configuration.value
      const open = list.value.filter((other) => !isDisabled(other))
      // If the chosen size is sold out by now, choose nothing rather than another one. If it has become the server's own,
      // offer the first other one.
      const isAwaited = pickedId.value && pickedId.value !== current.value.id
      return isAwaited ? open.find(({ id }) => id === pickedId.value) : open[0]
    },
    set: (picked) => (pickedId.value = picked?.id),
  })

  const isUnchanged = computed(() => !!chosen.value && isSameConfiguration(chosen.value, current.value))
  const isTooSmall = computed(() => {
    const { params, settings } = configurator
    if (!isCustom.value || !params.value) return false
    const least = {
      cpu_count: settings.value?.cpu_settings.available_range?.min,
      memory: settings.value?.memory_settings.available_range?.min,
      disk_size: settings.value?.disk_settings.available_range?.min,
    }
    return !fits(params.value, least) || shrinksDisk(params.value)
  })

  const isPreparing = ref(true)
  const starts = latest()
  async function startSliders() {
    const context = { vps: { id: server().id }, regionId: server().region, group: current.value.group }
    configurator.setProps(context)
    const isNewest = starts.begin()
    const starting = configurator
      .getCalculation({ ...context, params: sizesOf(current.value) }, freshReadOptions())
      .catch(() => undefined)
      .then((calculation) => {
        if (!isNewest()) return
        // Without a calculation the fixed configurations remain, so its failure needs no message.
        if (calculation) configurator.adopt(calculation)
        else if (isCustom.value) group.value = ownGroup.value
        configurator.isAvailable.value = !!calculation
      })
    // Only the sliders need the calculation: a fixed configuration doesn't wait for it.
    await (isCustom.value ? starting : ifSoon(starting))
    isPreparing.value = false
  }
  watch(() => getSpecsInfo(current.value), startSliders, { immediate: true })
  onMounted(vpsStore.loadConfigurations)

  const limitsRequestLink = computed(() =>
    generateTicketLink({
      subject: t('Хочу изменить лимиты для сервера'),
      text: t('Не могу применить необходимую мне конфигурацию. Хочу изменить лимиты для сервера {0}.', [
        server().display_name,
      ]),
    }),
  )
  watch(configurator.isAvailable, (isAvailable) => {
    if (isAvailable || !isCustom.value) return
    group.value = ownGroup.value
    const link = [`<a href="${escapeHtml(limitsRequestLink.value)}" target="_blank">`, '</a>']
    const message = t('Конфигуратор временно недоступен, обратитесь в  {0}техподдержку{1}.', link)
    showNotification({ type: 'error', message, trustedHtml: true })
  })

  return reactive({
    configurator,
    /** Reads the price anew, for an order. */
    reloadPrice: () => (isCustom.value ? configurator.reprice() : vpsStore.resources.offer.ensureFresh()),
    isPreparing,
    group,
    isCustom,
    listOf,
    list,
    isDisabled,
    chosen,
    isUnchanged,
    canApply: computed(
      () => !(isCustom.value && configurator.isLoading.value) && !isUnchanged.value && !isTooSmall.value,
    ),
    limitsRequestLink,
  })
}

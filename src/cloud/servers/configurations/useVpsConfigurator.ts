import { onScopeDispose, ref } from 'vue'
import { attempt } from '@/core/changes/outcome'
import { CLOUD_REGION } from '@/core/constants'
import { GlobalErrorHandler } from '@/core/errors/errorHandler'
import { AppError, createNamedError, isAppError } from '@/core/errors/errors'
import { accept } from '@/core/errors/refusals'
import { t } from '@/core/text/i18n'
import { createServiceClient } from '@/core/transport/clients'
import { freshReadOptions } from '@/core/transport/requestPresets'
import type { RequestOptions } from '@/service-definitions/request'
import {
  ConfiguratorServiceHttpClient,
  type Calculation,
  type ConfigurationParams,
  type ConfiguratorSettings,
  type VpsConfiguration,
} from '@/service-definitions/vps.v1'
import { showNotification } from '@/uikit/feedback/notifications'
import { CUSTOM_CONFIGURATION_ID, fitToSliders, VpsConfigurationGroup } from './configurations'
import { sizeNames, sizesOf } from './matching'

/** What the price and the limits depend on beside the sliders. */
export interface CalculationContext {
  software?: { id?: number }
  snapshot?: { id: string }
  image?: { id: string }
  /** The server that is to be resized. */
  vps?: { id: string }
  regionId?: string
  group?: string
}
export type CustomConfiguration = VpsConfiguration & ConfigurationParams

const sliderPause = 250
const unavailable = 'TEMPORARILY_UNAVAILABLE'

const isUnavailable = (error: unknown) => isAppError(error) && error.code === unavailable

/** Whether the back end has done more than bring the values within the limits that the sliders showed. */
function isSurprising(asked: ConfigurationParams, given: ConfigurationParams, shown?: ConfiguratorSettings) {
  const fitted = shown ? fitToSliders(shown, asked) : asked
  return sizeNames.some((size) => given[size] !== asked[size] && given[size] !== fitted[size])
}

/** The calculator behind the sliders of a custom configuration: one for each screen, and it goes with it. */
export function useVpsConfigurator() {
  const service = createServiceClient(ConfiguratorServiceHttpClient)
  /** From the first move of a slider until its price is there. */
  const isLoading = ref(false)
  const isAvailable = ref(false)
  const settings = ref<ConfiguratorSettings>()
  const params = ref<ConfigurationParams>()
  const configuration = ref<CustomConfiguration>()

  let context: CalculationContext = {}
  let timer: ReturnType<typeof setTimeout> | undefined
  let request: AbortController | undefined

  const loadConfiguratorInfo = (region = CLOUD_REGION, group: string = VpsConfigurationGroup.Standard) =>
    service.getConfiguratorInfo({ region, configuration_group: group })

  function getCalculation(asked: CalculationContext & { params: ConfigurationParams }, options?: RequestOptions) {
    const message = {
      params: sizesOf(asked.params),
      vps_id: asked.vps?.id,
      software_id: asked.software?.id,
      snapshot_id: asked.snapshot?.id,
      image_id: asked.image?.id,
      region: asked.regionId,
      configuration_group: asked.group,
    }
    return accept(service.getCalculation(message, options), 'success', (error) =>
      createNamedError(
        error?.code === unavailable ? { code: unavailable } : { code: '_', message: t('Неизвестная ошибка') },
      ),
    )
  }

  function adopt({ params: given, settings: limits, price_hour, price_day, price_month }: Calculation) {
    settings.value = limits
    params.value = sizesOf(given)
    configuration.value = {
      ...sizesOf(given),
      price_hour,
      price_day,
      price_month,
      region: context.regionId,
      group: context.group,
      id: CUSTOM_CONFIGURATION_ID,
      configurable: true,
    }
  }

  /** `isSpare`: nobody has moved a slider, and the fixed configurations can be ordered all the same. */
  function fail(error: unknown, isSpare = false) {
    if (isUnavailable(error)) {
      isAvailable.value = false
      settings.value = params.value = configuration.value = undefined
      return
    }
    if (configuration.value) params.value = sizesOf(configuration.value)
    if (isSpare) GlobalErrorHandler.handleIfThrowable(error)
    else GlobalErrorHandler.handleError(error)
  }

  async function calculate(asked: ConfigurationParams, silent: boolean, signal: AbortSignal) {
    try {
      const calculation = await attempt(
        () => getCalculation({ ...context, params: asked }, { ...freshReadOptions(), signal }),
        { failure: t('Не удалось подсчитать цену, попробуйте позже') },
      )
      if (signal.aborted) return
      if (!silent && isSurprising(asked, calculation.params, settings.value))
        showNotification({
          type: 'info',
          message: context.vps
            ? t('Выбраны ближайшие доступные параметры. Сам сервер пока не изменён')
            : t('Конфигурация сервера изменена'),
        })
      adopt(calculation)
    } catch (error) {
      if (signal.aborted) return
      fail(error, silent)
    }
    isLoading.value = false
  }

  function cancel() {
    clearTimeout(timer)
    request?.abort()
  }
  onScopeDispose(cancel, true)

  /** The sliders show the values at once; what the back end makes of them arrives in the state. */
  function updateParams(values: ConfigurationParams, { immediate = false, silent = false } = {}) {
    cancel()
    const asked = sizesOf(values)
    params.value = { ...asked }
    isLoading.value = true
    const { signal } = (request = new AbortController())
    const run = () => void calculate(asked, silent, signal)
    if (immediate) run()
    else timer = setTimeout(run, sliderPause)
  }

  /** For an order: what the present sliders cost now. */
  async function reprice() {
    if (!params.value) return
    const calculation = await getCalculation({ ...context, params: params.value }, freshReadOptions()).catch(
      (error: unknown) => {
        if (!isUnavailable(error)) throw error
        fail(error)
        throw new AppError(t('Произвольная конфигурация сейчас недоступна. Проверьте заказ и повторите его'))
      },
    )
    adopt(calculation)
  }

  /** For the calculations to come; sends nothing. */
  const setProps = (next: CalculationContext) => void (context = { ...next })

  return {
    isLoading,
    isAvailable,
    settings,
    params,
    configuration,
    loadConfiguratorInfo,
    getCalculation,
    adopt,
    setProps,
    updateParams,
    reprice,
  }
}

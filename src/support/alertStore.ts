import { createServiceClient } from '@/core/transport/clients'
import { GlobalErrorHandler } from '@/core/errors/errorHandler'
import { noCacheOptions } from '@/core/transport/requestPresets'
import { AlertServiceHttpClient, type Alert } from '@/service-definitions/alert.v1'
import { defineTopicStore } from '@/session/topicStore'

const period = 300_000
/** Whoever has left the page open for longer is not reading. */
const pollingTime = 2_400_000

/** Notices of the support for everybody who opens its section. */
export const useSupportAlertStore = defineTopicStore('support-alert', (topic) => {
  const alerts = topic.state<Alert[]>(() => [])
  let generation = 0
  let timer: ReturnType<typeof setTimeout> | undefined
  let deadline = 0

  function stopPolling() {
    generation++
    clearTimeout(timer)
  }
  topic.onReset(stopPolling)

  async function fetchAlerts() {
    const own = generation
    const received = await createServiceClient(AlertServiceHttpClient)
      .getList({}, noCacheOptions())
      .then(({ alert }) => alert ?? [])
      .catch((error) => {
        GlobalErrorHandler.ignoreUnlessThrowable(error)
        return []
      })
    if (own !== generation) return
    alerts.value = received
    if (Date.now() + period < deadline) timer = setTimeout(fetchAlerts, period)
  }

  async function startPolling() {
    stopPolling()
    deadline = Date.now() + pollingTime
    await fetchAlerts()
  }

  return { alerts, startPolling, stopPolling }
})

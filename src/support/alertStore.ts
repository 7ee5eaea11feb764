import { createServiceClient } from '@/core/transport/clients'
import { GlobalErrorHandler } from '@/core/errors/errorHandler'
import { AlertServiceHttpClient, type Alert } from '@/service-definitions/alert.v1'
import { defineTopicStore } from '@/session/topicStore'

const period = 300_000
/** In ms. After that the page is open, but nobody is reading it. */
const pollingTime = 2_400_000

/** Notices of the support for everybody who opens its section. */
export const useSupportAlertStore = defineTopicStore('support-alert', (topic) => {
  const alerts = topic.state<Alert[]>(() => [])
  const polling = topic.polling({
    ask: (options) =>
      createServiceClient(AlertServiceHttpClient).getList({}, options).catch(GlobalErrorHandler.ignoreUnlessThrowable),
    apply: (reply) => (alerts.value = reply?.alert ?? []),
    interval: period,
    timeLimit: pollingTime,
  })
  return { alerts, startPolling: polling.start, stopPolling: polling.stop }
})

import { onScopeDispose } from 'vue'
import { onReturn } from '@/core/async/onReturn'
import { useResource } from '@/core/changes/useResource'
import { GlobalErrorHandler } from '@/core/errors/errorHandler'
import { accept } from '@/core/errors/refusals'
import { createServiceClient } from '@/core/transport/clients'
import { ApiKeyServiceHttpClient } from '@/service-definitions/llmManagerProtected.v1'
import { gatewayRefusal } from '../gateway'
import type { PlaygroundPage } from './playgroundPage'

/** What is left of the day's free limit, in roubles. */
export function usePlaygroundBalance(page: PlaygroundPage) {
  const service = createServiceClient(ApiKeyServiceHttpClient)
  const balance = useResource({
    waits: true,
    empty: () => ({ dailyLimit: 0, availableBalance: 0 }),
    async read(options) {
      const request = service.getPlaygroundBalance({}, { ...options, share: false })
      const data = await accept(page.owned(request), 'data', gatewayRefusal)
      const [dailyLimit, availableBalance] = [Number(data.daily_limit ?? 0), Number(data.available_balance ?? 0)]
      if (!Number.isFinite(dailyLimit + availableBalance)) throw gatewayRefusal()
      return { dailyLimit, availableBalance }
    },
  })
  balance.load().catch(GlobalErrorHandler.handleIfThrowable) // the chat says so itself
  onScopeDispose(onReturn(() => balance.data.availableBalance > 0 || balance.refresh())) // the limit is a daily one
  return balance
}

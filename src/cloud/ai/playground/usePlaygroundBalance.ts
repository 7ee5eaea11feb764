import { reactive } from 'vue'
import { latest } from '@/core/async/latest'
import { GlobalErrorHandler } from '@/core/errors/errorHandler'
import { accept } from '@/core/errors/refusals'
import { createServiceClient } from '@/core/transport/clients'
import { ApiKeyServiceHttpClient } from '@/service-definitions/llmManagerProtected.v1'
import { gatewayRefusal } from '../gateway'
import type { PlaygroundPage } from './playgroundPage'

/** What is left of the day's free limit, in roubles. */
export function usePlaygroundBalance(page: PlaygroundPage) {
  const service = createServiceClient(ApiKeyServiceHttpClient)
  const loads = latest()
  const balance = reactive({ dailyLimit: 0, availableBalance: 0, loading: true, loaded: false, failed: false })

  async function read() {
    const data = await accept(page.owned(service.getPlaygroundBalance({}, { share: false })), 'data', gatewayRefusal)
    const [dailyLimit, availableBalance] = [Number(data.daily_limit ?? 0), Number(data.available_balance ?? 0)]
    if (!Number.isFinite(dailyLimit + availableBalance)) throw gatewayRefusal()
    return { dailyLimit, availableBalance, loaded: true }
  }

  async function loadPlaygroundBalance() {
    if (page.destroyed) return
    const isNewest = loads.begin()
    Object.assign(balance, { loading: true, failed: false })
    const result = await read().catch(GlobalErrorHandler.handleIfThrowable)
    if (isNewest()) Object.assign(balance, result ?? { failed: true }, { loading: false })
  }

  return { balance, loadPlaygroundBalance }
}

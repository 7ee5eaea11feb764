import { ref, shallowRef, watch } from 'vue'
import { useRoute, useRouter, type LocationQueryValue } from 'vue-router'
import { createServiceClient } from '@/core/transport/clients'
import { GlobalErrorHandler } from '@/core/errors/errorHandler'
import { latest } from '@/core/async/latest'
import { decodeTicketPayload, type PrefilledTicket } from '@/core/links/ticketLink'
import { OperationServiceHttpClient } from '@/service-definitions/esiaProtected'
import { fillIdentity } from './fillIdentity'

const firstOf = (value: LocationQueryValue | LocationQueryValue[] | undefined) => [value].flat()[0] ?? ''

/** Links are written elsewhere: whatever is no ticket opens an empty form. */
function readTicket(payload: string): PrefilledTicket | undefined {
  try {
    const ticket: unknown = JSON.parse(decodeTicketPayload(payload))
    return ticket && typeof ticket === 'object' && !Array.isArray(ticket) ? (ticket as PrefilledTicket) : undefined
  } catch {
    return undefined
  }
}

/** The ticket that the address carries. It leaves the address at once: a reload opens an empty form. */
export function usePrefilledTicket() {
  const route = useRoute()
  const router = useRouter()
  const prefilledTicket = shallowRef<PrefilledTicket>()
  /** Who the customer is, as the state's identity service knows it, is still to be filled in. */
  const isPrefillLoading = ref(false)
  const links = latest()

  async function complete(ticket: PrefilledTicket, operation: { access_token: string; code: string; state: string }) {
    const isNewest = links.begin()
    isPrefillLoading.value = true
    try {
      const { success } = await createServiceClient(OperationServiceHttpClient).get(operation)
      if (isNewest() && success?.info) prefilledTicket.value = fillIdentity(ticket, success.info)
    } catch (error) {
      GlobalErrorHandler.ignoreUnlessThrowable(error)
    } finally {
      if (isNewest()) isPrefillLoading.value = false
    }
  }

  // A link may also be followed while the page is open.
  watch(
    () => route.query,
    ({ prefilledTicket: payload, hideBackButton: _, esiaToken, esiaCode, esiaState, ...others }) => {
      if (payload === undefined || route.name !== 'support-index') return
      const ticket = readTicket(firstOf(payload))
      prefilledTicket.value = ticket
      const access_token = firstOf(esiaToken)
      if (ticket && access_token)
        void complete(ticket, { access_token, code: firstOf(esiaCode), state: firstOf(esiaState) })
      void router.replace({ path: route.path, query: others })
    },
    { immediate: true },
  )

  return { prefilledTicket, isPrefillLoading }
}

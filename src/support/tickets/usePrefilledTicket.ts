import { computed, shallowRef, watch } from 'vue'
import { useRoute, useRouter, type LocationQueryValue } from 'vue-router'
import { useResource } from '@/core/changes/useResource'
import { createServiceClient } from '@/core/transport/clients'
import { GlobalErrorHandler } from '@/core/errors/errorHandler'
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

interface Operation {
  access_token: string
  code: string
  state: string
}

/** The ticket that the address carries. It leaves the address at once: a reload opens an empty form. */
export function usePrefilledTicket() {
  const route = useRoute()
  const router = useRouter()
  const prefilledTicket = shallowRef<PrefilledTicket>()
  /** Who the customer is, as the state's identity service knows it. Without it he fills that in himself. */
  const identity = useResource({
    waits: true,
    read: async (options, operation: Operation) =>
      (await createServiceClient(OperationServiceHttpClient).get(operation, options)).success?.info,
  })

  async function complete(ticket: PrefilledTicket, operation: Operation) {
    const info = await identity.load(operation).catch(GlobalErrorHandler.handleIfThrowable)
    if (info) prefilledTicket.value = fillIdentity(ticket, info)
  }

  // A link may also be followed while the page is open.
  watch(
    () => route.query,
    ({ prefilledTicket: payload, hideBackButton: _, esiaToken, esiaCode, esiaState, ...others }) => {
      if (payload === undefined || route.name !== 'support-index') return
      identity.reset()
      const ticket = readTicket(firstOf(payload))
      prefilledTicket.value = ticket
      const access_token = firstOf(esiaToken)
      if (ticket && access_token)
        void complete(ticket, { access_token, code: firstOf(esiaCode), state: firstOf(esiaState) })
      void router.replace({ path: route.path, query: others })
    },
    { immediate: true },
  )

  return { prefilledTicket, isPrefillLoading: computed(() => identity.isFetching) }
}

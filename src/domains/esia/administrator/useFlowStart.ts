import { ref } from 'vue'
import { useRouter } from 'vue-router'
import { accept, isRefusal, RefusalError } from '@/core/errors/refusals'
import { t } from '@/core/text/i18n'
import { createServiceClient } from '@/core/transport/clients'
import { AdministratorServiceHttpClient } from '@/service-definitions/vinta.v1'
import { usePresence } from '@/uikit/actions/usePresence'
import { useDomainStore } from '../../domainStore'
import { warnOfFailure } from '../failure'
import { EsiaFlow, openFlow } from '../flows'

type Flow = typeof EsiaFlow.Bind | typeof EsiaFlow.Update

/** The person whose operation is being asked for: one at a time, whichever button was pressed. */
const startingFor = ref<number>()

async function createOperation(flow: Flow, domain_person_id: number) {
  const method = flow === EsiaFlow.Bind ? 'createEsiaBind' : 'correction'
  const request = createServiceClient(AdministratorServiceHttpClient)[method]({ domain_person_id })
  const { token } = await accept(request, 'success')
  if (!token) throw new RefusalError()
  return token
}

/** Confirms an administrator through the portal, or takes his data anew from there. */
export function useFlowStart() {
  const router = useRouter()
  const store = useDomainStore()
  const presence = usePresence()

  async function start(flow: Flow, personId: number) {
    if (startingFor.value !== undefined) return
    startingFor.value = personId
    const hasStayed = presence.begin()
    try {
      const token = await createOperation(flow, personId)
      if (hasStayed()) await openFlow(router, flow, token)
    } catch (error) {
      const isBound = flow === EsiaFlow.Bind && isRefusal(error, 'ACTIVE_BIND_ALREADY_EXISTS')
      if (isBound) await store.personControlList.refresh()
      warnOfFailure(
        error,
        isBound
          ? t('Этот администратор уже подтверждён через Госуслуги.')
          : t(
              'Идентификация временно недоступна. Попробуйте через 5 минут. Если ошибка повторится — обратитесь в поддержку.',
            ),
      )
    } finally {
      startingFor.value = undefined
    }
  }

  return { startingFor, start }
}

import { useRoute, useRouter, type LocationQueryRaw } from 'vue-router'
import { ifSoon } from '@/core/async/ifSoon'
import { t } from '@/core/text/i18n'
import type { GetResponse } from '@/service-definitions/esiaProtected'
import { usePresence } from '@/uikit/actions/usePresence'
import { showNotification } from '@/uikit/feedback/notifications'
import { useDomainStore } from '../../domainStore'
import { EsiaStatus } from '../../frame/useEsiaStatus'
import { EsiaFlow } from '../flows'
import { domainsOf, renewDomainsOf } from './operation'

/** The list that shows what a flow is about. */
export const listOf = (flow: EsiaFlow) =>
  flow === EsiaFlow.Register || flow === EsiaFlow.Renew ? '/domains' : '/domains/administrator'

const successText = (flow: EsiaFlow, reply: GetResponse) =>
  ({
    bind: t('Подтверждение администратора через Госуслуги успешно пройдено'),
    register: t('Заявка на регистрацию домена {0} успешно добавлена', [domainsOf(reply)[0] ?? '']),
    update: t('Обновление данных администратора прошло успешно'),
    renew: t('Заявка на продление домена {0} успешно создана. Домен будет продлен в течение 10 минут.', [
      renewDomainsOf(reply)[0] ?? '',
    ]),
    'change-administrator': t('Заявка на смену администратора отправлена и будет выполнена в течение 3 дней.'),
  })[flow]

/** The ways out of a flow. Each takes the flow's place in the history, and leads nobody away who has left by himself. */
export function useFlowEnd(flow: EsiaFlow) {
  const route = useRoute()
  const router = useRouter()
  const store = useDomainStore()
  const { isHere } = usePresence()

  async function leave(path: string, query: LocationQueryRaw = route.query) {
    if (isHere()) await router.replace({ path, query })
  }
  const reload = () =>
    Promise.all(
      [store.domainList, store.personList, store.personControlList, store.changeOrderList].map((list) =>
        list.refresh(),
      ),
    )
  const expired = () => leave(listOf(flow), { esia_status: EsiaStatus.Expired })

  return {
    async confirmed(reply: GetResponse) {
      // For this status the section itself reloads and tells.
      if (flow === EsiaFlow.Bind && isHere()) return leave(listOf(flow), { esia_status: EsiaStatus.Success })
      await ifSoon(reload())
      showNotification({ type: 'success', message: successText(flow, reply) })
      await leave(flow === EsiaFlow.Register ? '/domains/register' : listOf(flow))
    },
    /** The operation is no longer open: it has expired, or was confirmed in another tab or by the public link. */
    async foundOver({ status }: GetResponse) {
      if (status === 'REVOKED') return expired()
      await ifSoon(reload())
      showNotification({ type: 'info', message: t('Эта операция уже подтверждена через Госуслуги') })
      await leave(listOf(flow), {})
    },
    expired,
  }
}

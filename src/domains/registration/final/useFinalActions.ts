import { reactive } from 'vue'
import { useRouter } from 'vue-router'
import { attempt } from '@/core/changes/outcome'
import { AppError } from '@/core/errors/errors'
import { t } from '@/core/text/i18n'
import { DomainRegisterOrderStage as Stage } from '@/service-definitions/domains.legacy'
import { useCustomerStore } from '@/session/customer'
import { GoalTracker } from '@/shell/statistics/metrics'
import { usePresence } from '@/uikit/actions/usePresence'
import { openUrl } from '@/uikit/browser/openUrl'
import { showNotification } from '@/uikit/feedback/notifications'
import type { Domain } from '../../domainModel'
import { useDomainStore } from '../../domainStore'
import { hasRegistrationFailed } from '../../list/domainFacts'
import { registrationFailureText } from '../../list/statuses'
import { reachStep } from '../registerDomain'

const isFinished = ({ register_order_stage: stage, register_order_status: status }: Domain) =>
  (stage === Stage.Finish && status === 'SUCCESS') || stage === Stage.Esia

const delayText = () =>
  t(
    'Процесс регистрации занял больше времени, чем\u00a0обычно. Повторите попытку через\u00a0несколько секунд или\u00a0обратитесь в\u00a0поддержку',
  )

/** What is done with a domain that the registry may still be working on. */
export function useFinalActions(fqdn: string) {
  const store = useDomainStore()
  const router = useRouter()
  const presence = usePresence()
  const { customer } = useCustomerStore()
  /** By the actions' goals. */
  const running = reactive(new Set<string>())
  const find = () => store.getDomainByFqdn(fqdn)

  reachStep('register:final-page-open')
  const ordered = find() // the order has just loaded the list
  if (ordered && hasRegistrationFailed(ordered)) showNotification({ type: 'error', message: registrationFailureText() })

  function reachGoals(subGoal: string) {
    reachStep(subGoal, { cust_id: customer.getId(), fqdn })
    GoalTracker.reachGoal('domain-registration-success-another-domain')
  }

  async function registeredDomain() {
    const known = find()
    if (known?.id && known.register_order_status === 'SUCCESS' && !hasRegistrationFailed(known)) return known
    reachGoals('register:final-page-domain-not-yet-registered')
    await store.loadDomains()
    const domain = find()
    if (domain && hasRegistrationFailed(domain)) throw new AppError(registrationFailureText())
    if (!domain?.id || !isFinished(domain)) throw new AppError(delayText())
    return domain
  }

  async function run(goal: string, action: (domain: Domain) => unknown) {
    if (running.has(goal)) return
    running.add(goal)
    reachGoals(goal)
    const hasStayed = presence.begin()
    const failure = t('При выполнении запроса что-то пошло не так. Попробуйте позже или обратитесь в поддержку')
    const open = async () => {
      const domain = await registeredDomain()
      if (hasStayed()) await action(domain)
    }
    await attempt(open, { failure }).finally(() => running.delete(goal))
  }

  const go = (path: string, inNewWindow: boolean) => (inNewWindow ? openUrl(path) : router.push(path))

  return { running, run, go, reachGoals }
}

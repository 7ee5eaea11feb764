import { computed, reactive, ref, shallowRef, watch } from 'vue'
import { editOf } from '@/core/changes/edits'
import { GlobalErrorHandler } from '@/core/errors/errorHandler'
import { t } from '@/core/text/i18n'
import type { AlertPolicy } from '@/service-definitions/vpsAlert.v1'
import { showNotification } from '@/uikit/feedback/notifications'
import { useForm } from '@/uikit/fields/useForm'
import { findByResources, type MonitoredService } from './monitoredServices'
import { useCloudMonitoringStore } from './monitoringStore'
import { policyErrorAdvice, policyErrorTexts, PolicyRefusal } from './refusals'
import * as rule from './rules'

interface Start {
  policy?: AlertPolicy
  name?: string
  vpsId?: string
}

/** The form of a rule set: filled by `load`, then judged and saved. */
export function usePolicyEditor({ policy, name: proposedName, vpsId }: Start, onSaved: () => void) {
  const store = useCloudMonitoringStore()
  const others = computed(() => store.cloudServicePolicies.filter(({ id }) => id !== policy?.id))

  const name = ref('')
  const rules = ref<rule.EditedRule[]>([])
  const services = shallowRef<MonitoredService[]>([])
  /** Refusals that belong to no field. */
  const problems = ref<string[]>([])
  watch([rules, services], () => (problems.value = []), { deep: true })
  let refusedName: string | undefined

  const toDraft = () => ({
    name: name.value.trim(),
    alert: rules.value.map(rule.toAlert),
    vps_uuid: services.value.map(({ resourceId }) => resourceId),
  })
  /** The rule set as the form has opened with it: only what differs from it is saved. */
  let opened = toDraft()

  /** Fails with the lookup of the services: a save without them would unbind them all. */
  async function load() {
    await store.loadCloudServicePolicies().catch(GlobalErrorHandler.handleIfThrowable)
    const newest = policy && (store.cloudServicePolicies.find(({ id }) => id === policy.id) ?? policy)
    services.value = await findByResources(newest ? newest.vps_uuid : [vpsId ?? ''])
    rules.value = newest ? rule.sortedRules(newest).map(rule.toEditedRule) : []
    name.value = newest?.name ?? (proposedName || rule.defaultPolicyName(store.cloudServicePolicies))
    // A removed server can't be shown, and the service refuses a rule set that names it: it counts as taken out here.
    opened = { ...toDraft(), vps_uuid: newest?.vps_uuid ?? [] }
  }

  const nameRules = [
    (text: string) => rule.validatePolicyName(text, others.value),
    (text: string) => text.trim() !== refusedName || t('Неправильное имя набора правил'),
  ]

  function showRefusal(refusal: PolicyRefusal) {
    const [texts, advice] = [policyErrorTexts(), policyErrorAdvice()]
    const { errors, message } = refusal
    if (errors.some(({ code }) => code === 'INVALID_POLICY_NAME')) {
      refusedName = name.value.trim()
      form.refuse('name', t('Неправильное имя набора правил'))
    }
    if (policy && (!errors.length || errors.some(({ code }) => !texts[code]))) {
      problems.value = [...new Set(errors.flatMap(({ code }) => advice[code] ?? []))]
      return void showNotification({ type: 'warning', message })
    }
    if (!errors.length) throw refusal

    const elsewhere = new Set<string>()
    for (const error of errors.filter(({ code }) => code !== 'INVALID_POLICY_NAME')) {
      const text = texts[error.code] ?? [message, advice[error.code]].filter(Boolean).join('. ')
      const refusedRules = rules.value.filter((edited) => rule.composeAlertName(edited) === error.name)
      const service = services.value.find(({ resourceId }) => resourceId === error.name)
      refusedRules.forEach(({ uid }) => form.refuse(uid, text))
      if (!refusedRules.length) elsewhere.add(service ? `${service.name}: ${text}` : text)
    }
    problems.value = [...elsewhere]
  }

  const form = useForm(async () => {
    const draft = toDraft()
    problems.value = draft.alert.length ? [] : [t('Добавьте хотя бы одно правило')]
    if (problems.value.length) return
    try {
      await (policy ? store.updatePolicy(policy.id, editOf(opened, draft, rule.keyOfRule)) : store.createPolicy(draft))
    } catch (error) {
      if (error instanceof PolicyRefusal) return showRefusal(error)
      throw error
    }
    showNotification({
      type: 'success',
      message: policy
        ? t('Набор правил уведомлений изменен успешно!')
        : t('Новый набор правил уведомлений создан успешно!'),
    })
    onSaved()
  })

  /** A service belongs to one rule set at most. */
  function objection({ resourceId }: MonitoredService) {
    const owner = others.value.find(({ vps_uuid }) => vps_uuid?.includes(resourceId))
    return owner && t('Привязан к набору «{0}»', [owner.name])
  }

  return { form, draft: reactive({ name, rules, services }), problems, nameRules, load, objection }
}

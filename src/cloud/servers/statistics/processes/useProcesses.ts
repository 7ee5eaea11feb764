import { computed, onScopeDispose, ref, shallowRef, watch } from 'vue'
import { useRoute, useRouter } from 'vue-router'
import { GlobalErrorHandler } from '@/core/errors/errorHandler'
import { isNotFound } from '@/core/errors/errors'
import { t } from '@/core/text/i18n'
import { createServiceClient } from '@/core/transport/clients'
import { StatisticServiceHttpClient, type ProcessInfo, type VpsInfo } from '@/service-definitions/vps.v1'
import { usePolling } from '@/session/usePolling'
import { showNotification } from '@/uikit/feedback/notifications'
import { createProcessRow, type ProcessRow } from './processRows'

const interval = 3_000
/** How long the agent may be silent before it counts as stopped: it takes its time after a start. */
const grace = { usual: 10_000, afterStatusChange: 60_000 }

/** The processes of a server, as long as it runs. A pinned one that has ended stays as a dead row. */
export function useProcesses(vps: () => VpsInfo, isPinned: (uid: string) => boolean) {
  const service = createServiceClient(StatisticServiceHttpClient)
  const [router, route] = [useRouter(), useRoute()]
  const isOn = computed(() => vps().status === 'STARTING' || vps().status === 'RUNNING')

  const known = shallowRef<ProcessRow[]>([])
  const rows = computed(() =>
    known.value.map((row) => ({ ...row, pinned: isPinned(row.uid) })).filter(({ pinned, dead }) => pinned || !dead),
  )
  const state = ref<'loading' | 'loaded' | 'failed'>('loading')
  const isStopped = ref(false)
  const isSlow = ref(false)
  let slowTimer: ReturnType<typeof setTimeout> | undefined
  let graceTime = 0
  let silences = 0
  /** What the customer has been told since the last good reply: once is enough. */
  const told = new Set<string>()

  function tell(message: string) {
    if (!told.has(message)) showNotification({ type: 'error', message })
    told.add(message)
  }

  function forgetTrouble() {
    clearTimeout(slowTimer)
    isSlow.value = isStopped.value = false
    silences = 0
    told.clear()
  }

  function show(processes: ProcessInfo[]) {
    const dead = rows.value.filter(({ pinned }) => pinned).map((row) => ({ ...row, dead: true }))
    known.value = [...new Map([...dead, ...processes.map(createProcessRow)].map((row) => [row.uid, row])).values()]
    state.value = 'loaded'
    graceTime = grace.usual
    forgetTrouble()
  }

  function noteSilence() {
    tell(t('Гостевой агент не доступен'))
    if (isStopped.value || ++silences < Math.floor(graceTime / interval)) return
    isStopped.value = true
    graceTime &&= grace.usual
  }

  function fail(message: string) {
    tell(message)
    if (state.value === 'loading') state.value = 'failed'
  }

  const polling = usePolling({
    async ask(options) {
      clearTimeout(slowTimer)
      slowTimer = setTimeout(() => (isSlow.value = true), 500)
      try {
        return await service.getProcessList({ id: vps().id }, options)
      } catch (error) {
        if (options.signal?.aborted || GlobalErrorHandler.isThrowable(error)) throw error
        if (isNotFound(error)) void router.replace({ path: '/cloud', query: route.query })
        else if (state.value !== 'loaded') fail(t('Не удалось загрузить данные'))
        throw error
      }
    },
    apply({ processes, error }) {
      if (processes) show(processes.process ?? [])
      else if (error?.code === 'GUEST_AGENT_UNAVAILABLE') noteSilence()
      else if (error) fail(t('Ошибка операции'))
    },
    interval,
    when: () => isOn.value,
  })
  onScopeDispose(() => clearTimeout(slowTimer))

  function restart() {
    known.value = []
    state.value = 'loading'
    forgetTrouble()
    void polling.start()
  }
  watch(
    () => vps().status,
    () => {
      graceTime = grace.afterStatusChange
      restart()
    },
  )

  return { rows, state, isOn, isStopped, isSlow, restart }
}

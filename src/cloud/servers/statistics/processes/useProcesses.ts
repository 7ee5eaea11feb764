/*
 * Polls the process list every three seconds while the status is STARTING or RUNNING, and turns
 * replies into rows. Each read builds on the last result in `heard`: an answer replaces the rows
 * and clears the silences, an unavailable agent only adds one. The polling then judges that
 * result, tells the customer of trouble once, and sets how many silences are borne before the
 * agent counts as stopped.
 */
import { computed, ref, watch } from 'vue'
import { useRoute, useRouter } from 'vue-router'
import { outcomeOf } from '@/core/changes/outcome'
import { useResource } from '@/core/changes/useResource'
import { isAppError, isNotFound } from '@/core/errors/errors'
import { ifRefused, unlessRefused } from '@/core/errors/refusals'
import { t } from '@/core/text/i18n'
import { createServiceClient } from '@/core/transport/clients'
import { StatisticServiceHttpClient, type VpsInfo } from '@/service-definitions/vps.v1'
import { usePolling } from '@/session/usePolling'
import { showNotification } from '@/uikit/feedback/notifications'
import { createProcessRow, type ProcessRow } from './processRows'

const interval = 3_000
/** After so many unanswered requests in a row the agent counts as stopped. After a start it takes longer. */
const patience = { atFirst: 1, usual: 3, afterStatusChange: 20 }

interface Heard {
  /** Absent until the agent has answered once. */
  rows?: ProcessRow[]
  /** Since its last answer. */
  silences: number
}

/** The processes of a server, as long as it runs. A pinned one that has ended stays as a dead row. */
export function useProcesses(vps: () => VpsInfo, isPinned: (uid: string) => boolean) {
  const service = createServiceClient(StatisticServiceHttpClient)
  const [router, route] = [useRouter(), useRoute()]
  const isOn = computed(() => vps().status === 'STARTING' || vps().status === 'RUNNING')

  const heard = useResource({
    waits: true,
    keepsFailure: true,
    empty: (): Heard => ({ silences: 0 }),
    async read(options): Promise<Heard> {
      const request = unlessRefused(service.getProcessList({ id: vps().id }, options), {}, t('Ошибка операции'))
      const reply = await request.catch(ifRefused('GUEST_AGENT_UNAVAILABLE'))
      // The rows heard before stay, so a short outage doesn't empty the list.
      if (!reply) return { ...heard.data, silences: heard.data.silences + 1 }
      // A reply without `processes` is neither a silence nor an empty list: rows and count stay as
      // they were.
      if (!reply.processes) return heard.data
      const dead = rows.value.filter(({ pinned }) => pinned).map((row) => ({ ...row, dead: true }))
      const alive = (reply.processes.process ?? []).map(createProcessRow)
      // Later entries overwrite earlier ones with the same uid, so the dead must come before the
      // alive. If 30 is pinned and the reply holds 9 alone, the result is 30 as dead and 9; once
      // 30 is reported again, its live row takes over.
      return { rows: [...new Map([...dead, ...alive].map((row) => [row.uid, row])).values()], silences: 0 }
    },
  })
  // Pins are applied here and not in `read`, so unpinning a dead row removes it without waiting
  // for a reply.
  const rows = computed(() =>
    (heard.data.rows ?? [])
      .map((row) => ({ ...row, pinned: isPinned(row.uid) }))
      .filter(({ pinned, dead }) => pinned || !dead),
  )

  const allowedSilences = ref(patience.atFirst)
  /** What the customer has been told since the last good reply: once is enough. */
  const told = new Set<string>()
  function tell(message: string) {
    if (!told.has(message)) showNotification({ type: 'error', message })
    told.add(message)
  }

  const polling = usePolling({
    ask: () =>
      heard.load().catch((error: unknown) => {
        if (isNotFound(error)) void router.replace({ path: '/cloud', query: route.query })
        else if (isAppError(error)) tell(error.message)
        else if (outcomeOf(error) !== 'left' && !heard.data.rows) tell(t('Не удалось загрузить данные'))
        throw error
      }),
    apply({ silences }) {
      if (silences) return tell(t('Гостевой агент не доступен'))
      allowedSilences.value = patience.usual
      told.clear()
    },
    interval,
    when: () => isOn.value,
  })

  const isSlow = ref(false)
  watch(
    () => heard.isFetching,
    (isFetching, _, onCleanup) => {
      // A request counts as slow only after half a second; one that ends sooner has its timer
      // cleared by the cleanup.
      const timer = isFetching && setTimeout(() => (isSlow.value = true), 500)
      onCleanup(() => clearTimeout(timer || undefined))
      if (!isFetching) isSlow.value = false
    },
  )

  function restart() {
    heard.reset()
    told.clear()
    void polling.start()
  }
  watch(
    () => vps().status,
    () => {
      // Twenty silences at three seconds each give the agent about a minute. The first good reply
      // brings the limit down to three.
      allowedSilences.value = patience.afterStatusChange
      restart()
    },
  )

  return {
    rows,
    isLoading: computed(() => !heard.hasFailed && !heard.data.rows),
    hasFailed: computed(() => heard.hasFailed),
    isOn,
    isStopped: computed(() => heard.data.silences >= allowedSilences.value),
    isSlow,
    restart,
  }
}

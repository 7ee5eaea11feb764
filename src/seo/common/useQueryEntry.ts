import { onMounted, watch } from 'vue'
import { useRoute, useRouter } from 'vue-router'
import { warnOfFailure } from './failures'

/**
 * Other sections hand a site to a tool's form in the address: `?url=shop.ru&create=true`. Both leave the address before
 * `take` runs, so a reload orders nothing again. A form that is kept alive hears its own route only.
 */
export function useQueryEntry(name: 'url' | 'domain', take: (site: string, startsAtOnce: boolean) => unknown) {
  const route = useRoute()
  const router = useRouter()
  const ownPath = route.path

  async function enter() {
    const { [name]: site, create, ...query } = route.query
    if (route.path !== ownPath || typeof site !== 'string') return
    const wasOvertaken = await router.replace({ query })
    if (!wasOvertaken) await take(site, Boolean(create))
  }
  const check = () => enter().catch(warnOfFailure)
  onMounted(check)
  watch(() => route.fullPath, check, { flush: 'post' })
}

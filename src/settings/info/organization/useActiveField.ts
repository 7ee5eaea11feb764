import { watch } from 'vue'
import { useRoute, useRouter } from 'vue-router'
import { allBuilt } from '@/uikit/browser/turns'

/** A link may name the field to be filled in by its id, `?activeField=bik`. It gets the focus, and the parameter goes. */
export function useActiveField(ownRoute: string) {
  const route = useRoute()
  const router = useRouter()
  watch(
    () => route.name === ownRoute && route.query.activeField,
    async (id) => {
      if (!id) return
      const { activeField: _, ...query } = route.query
      await router.replace({ path: route.path, query, hash: route.hash })
      await allBuilt()
      document.getElementById(String(id).replace(/^#/, ''))?.focus()
    },
    { immediate: true, flush: 'post' },
  )
}

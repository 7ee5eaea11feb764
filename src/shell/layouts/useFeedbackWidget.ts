import { computed, ref, watch } from 'vue'
import { useRoute } from 'vue-router'
import { isFeatureEnabled } from '@/core/features'
import { settings } from '@/config'

interface WidgetSettings {
  token?: string
  pages?: (string | { page?: string; variant?: string })[]
}
declare global {
  interface Window {
    appzi?: { openSurvey(id: string): void }
  }
}

const seoTools = ['/cloudservices/rank-tracker', '/cloudservices/site-analyzer', '/cloudservices/sitemap']

/** One script element for the whole page, whoever asks first. */
let script: Promise<void> | undefined
function loadScript(token: string) {
  script ??= new Promise((resolve, reject) => {
    const element = Object.assign(document.createElement('script'), {
      src: `${settings.appziScriptUrl}?token=${encodeURIComponent(token)}`,
      defer: true,
      onload: () => resolve(),
      onerror: () => reject(new Error('The feedback widget did not load')),
    })
    document.head.append(element)
  })
  return script
}

/** The provider's survey: loaded where its settings say so, opened by a button on the pages of the SEO tools. */
export function useFeedbackWidget() {
  const route = useRoute()
  const isLoading = ref(false)
  const isEnabled = isFeatureEnabled('appzi') && Boolean(settings.appziScriptUrl)
  const isSeoTool = computed(() => seoTools.some((path) => route.path.includes(path)))
  if (!isEnabled) return { isOffered: computed(() => false), isLoading, open: () => {} }

  const widget = fetch(`${settings.STATIC_FILES_HOST}/shared/appzi.json`)
    .then((reply) => reply.json() as Promise<WidgetSettings>)
    .catch((): WidgetSettings => ({}))

  const wants = (path: string) => (entry: NonNullable<WidgetSettings['pages']>[number]) => {
    if (typeof entry === 'string') return path.includes(entry)
    return typeof entry.page === 'string' && typeof entry.variant === 'string' && path.includes(entry.page)
  }
  watch(
    () => route.path,
    async (path) => {
      const { token, pages } = await widget
      if (token && pages?.some(wants(path))) loadScript(token).catch(() => {})
    },
    { immediate: true },
  )

  async function open() {
    if (isLoading.value) return
    isLoading.value = true
    try {
      await loadScript((await widget).token ?? '')
      // The script has run, its object comes a little later.
      for (let attempt = 0; attempt < 100 && !window.appzi; attempt++)
        await new Promise((resolve) => setTimeout(resolve, 50))
      window.appzi?.openSurvey(isSeoTool.value ? settings.appziSeoSurveyId : settings.appziSurveyId)
    } catch {
      script = undefined // the next press tries again
    } finally {
      isLoading.value = false
    }
  }
  return { isOffered: isSeoTool, isLoading, open }
}

import { watch } from 'vue'
import type { Router } from 'vue-router'
import { ownPath } from '@/core/links/addresses'
import { isNative } from '@/core/native/native'
import { useAppStore } from '@/session/appStore'
import { useChartTheme } from '@/uikit/chart/theme'
import { setWidgetTheme } from '@/uikit/look/widgets'

/** The narrowest phone that the pages are drawn for; on a narrower window they shrink as a whole. */
const minimumWidth = 360
const page = document.documentElement

export function fitNarrowWindows() {
  function fit() {
    // For Safari on iPhones a page that fingers have enlarged is a narrower window: shrunk, it could no longer be read.
    if (visualViewport && visualViewport.scale > 1.01) return
    page.style.zoom = innerWidth < minimumWidth ? String(innerWidth / minimumWidth) : ''
  }
  fit()
  window.addEventListener('resize', fit)
  window.addEventListener('orientationchange', fit)
}

export function followTheme() {
  const appStore = useAppStore()
  watch(
    () => appStore.themeClass,
    (next, previous) => {
      if (previous) page.classList.remove(previous)
      page.classList.add(next)
    },
    { immediate: true },
  )
  const { name: chartTheme } = useChartTheme()
  watch(
    () => appStore.themeName,
    (name) => {
      setWidgetTheme(name)
      chartTheme.value = name
    },
    { immediate: true },
  )
}

/** Plain links into the panel, e.g. in a banner's text, change the page without loading the panel anew. */
export function followPlainLinks(router: Router) {
  document.addEventListener('click', (event) => {
    if (event.defaultPrevented || event.button !== 0) return
    if (event.metaKey || event.altKey || event.ctrlKey || event.shiftKey) return
    const link = event.target instanceof Element && event.target.closest('a')
    if (!link || (link.target && !isNative()) || link.hasAttribute('download')) return // the app has one window
    const href = link.getAttribute('href') ?? ''
    const path = /^(\/|\w+:\/\/)/.test(href) && ownPath(href)
    // What the panel has no page for is the server's: downloads, the file manager.
    if (!path || router.resolve(path).name === 'not-found') return
    event.preventDefault()
    router.push(path).catch(() => {})
  })
}

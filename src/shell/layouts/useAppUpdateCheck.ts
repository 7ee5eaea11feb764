import { onMounted, onUnmounted, ref, watch } from 'vue'
import { dayMs } from '@/core/constants'
import { deleteCookie, readCookie, writeCookie } from '@/core/storage/cookies'
import { native } from '@/core/native/native'
import { settings } from '@/config'
import { compareVersions } from '@/uikit/utilities'
import { isUpdatePromptOpen } from '../device/updatePrompt'

const checkedCookie = 'LAST_CHECK_TIME_APP'
const clickedCookie = 'UPDATE_CLICKED'
const interval = dayMs

export const rememberCheck = () => writeCookie(checkedCookie, String(Date.now()), 30)
export const rememberClick = () => writeCookie(clickedCookie, 'true', 30)
export const forgetClick = () => deleteCookie(clickedCookie)

/** Whether the phone app must or may be updated; a browser never asks. */
export function useAppUpdateCheck() {
  const forceUpdate = ref(false)
  const optionalUpdate = ref(false)
  const phone = native()
  if (!phone) return { forceUpdate, optionalUpdate }

  async function check() {
    const [checkedAt, isClicked] = await Promise.all([readCookie(checkedCookie), readCookie(clickedCookie)])
    if (checkedAt && !isClicked && Date.now() - Number(checkedAt) < interval) return
    const installed = await phone!.app.version()
    const reply = await fetch(`${settings.STATIC_FILES_HOST}/shared/cp-version.json?ts=${Date.now()}`, {
      cache: 'no-store',
    })
    const { minVersion, latestVersion } = (await reply.json()) as { minVersion?: string; latestVersion?: string }
    if (!minVersion || !latestVersion) return
    forceUpdate.value = compareVersions(installed, minVersion) < 0
    const isOutdated = compareVersions(installed, latestVersion) < 0
    optionalUpdate.value = !forceUpdate.value && isOutdated
    if (isClicked && !isOutdated) await forgetClick()
    // A forced update is asked for again the next time the app comes to the front.
    if (!forceUpdate.value) await rememberCheck()
  }
  const checkQuietly = () => void check().catch(() => {})

  watch([forceUpdate, optionalUpdate], () => (isUpdatePromptOpen.value = forceUpdate.value || optionalUpdate.value))

  let release: (() => void) | undefined
  onMounted(() => {
    checkQuietly()
    release = phone.app.onActive((isActive) => isActive && checkQuietly())
  })
  onUnmounted(() => {
    release?.()
    isUpdatePromptOpen.value = false
  })
  return { forceUpdate, optionalUpdate }
}

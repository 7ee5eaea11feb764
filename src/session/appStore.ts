import { computed, ref, watch } from 'vue'
import { accept } from '@/core/errors/refusals'
import { platform } from '@/core/native/native'
import { readCookie, writeCookie } from '@/core/storage/cookies'
import { t } from '@/core/text/i18n'
import { createServiceClient } from '@/core/transport/clients'
import { UiSettingsServiceHttpClient, type UiSetting } from '@/service-definitions/customerProtected.v1'
import { showNotification } from '@/uikit/feedback/notifications'
import { useCustomerStore } from './customer'
import { defineTopicStore } from './topicStore'

/** The customer's choice: "auto", "light" or "dark". */
const COLOR_SCHEME_COOKIE = '--zorun-color-scheme'

const colorSchemes = ['auto', 'light', 'dark'] as const
const menuPositions = ['auto', 'center', 'wide'] as const
const entryPages = ['hosting', 'cloud', 'domains'] as const
export type ColorScheme = (typeof colorSchemes)[number]
export type MenuPosition = (typeof menuPositions)[number]
type EntryPage = (typeof entryPages)[number]

const oneOf = <T extends string>(all: readonly T[], value?: string) => all.find((item) => item === value)

/** Whether a media query holds, followed for the life of the page. */
function followMedia(query: string) {
  const list = matchMedia(query)
  const matches = ref(list.matches)
  list.addEventListener('change', () => (matches.value = list.matches))
  return matches
}

/** The device the panel runs on, and how the customer wants the interface. */
export const useAppStore = defineTopicStore('appStore', (topic) => {
  const service = createServiceClient(UiSettingsServiceHttpClient)
  const runsOn = platform()

  const isCloudMenuVisible = ref(false)

  const userColorScheme = ref<ColorScheme>('auto')
  const isSystemDark = followMedia('(prefers-color-scheme: dark)')
  const themeName = computed(() =>
    userColorScheme.value === 'auto' ? (isSystemDark.value ? 'dark' : 'light') : userColorScheme.value,
  )
  watch(userColorScheme, (scheme) => writeCookie(COLOR_SCHEME_COOKIE, scheme, 365))
  async function initColorScheme() {
    userColorScheme.value = oneOf(colorSchemes, await readCookie(COLOR_SCHEME_COOKIE)) ?? 'auto'
  }

  /** Stored on the provider's side, so they are the customer's and go with him. */
  const uiSettings = topic.resource({
    empty: (): UiSetting[] => [],
    // From the cache where it has them: the first page waits for these.
    read: async ({ signal }) => (await service.listSettings(undefined, { signal })).setting ?? [],
  })
  const userMenuPosition = topic.state<MenuPosition>(() => 'auto')
  const userEntryPage = topic.state<EntryPage>(() => 'hosting')
  const stored = (name: string) => uiSettings.data.find((setting) => setting.name === name)?.value

  const inTurn = topic.queue()
  async function store(name: string, value: string) {
    await inTurn(() => topic.unlessLeft(accept(service.upsertSetting({ name, value }), 'setting')))
    uiSettings.update((all) => [...all.filter((other) => other.name !== name), { name, value }])
    showNotification({ type: 'success', message: t('Настройки применены') })
  }

  const isVeryWide = followMedia('(min-width: 2000px)')
  const computedUserMenuPosition = computed(() =>
    userMenuPosition.value === 'auto' ? (isVeryWide.value ? 'center' : 'wide') : userMenuPosition.value,
  )
  const pageUrls: Record<EntryPage, string> = { hosting: '/main', cloud: '/cloud', domains: '/domains' }

  return {
    platform: runsOn,
    isNative: runsOn !== 'web',
    isIos: runsOn === 'ios',
    isAndroid: runsOn === 'android',
    isWeb: runsOn === 'web',
    isCloudMenuVisible,
    userColorScheme,
    themeName,
    themeClass: computed(() => `tw-theme-${themeName.value}`),
    initColorScheme,
    forceApplyThemeVariant: () => writeCookie('variant', 'B', 365),
    /** Without an answer the panel goes on with what it knows. */
    loadUiSettings: () =>
      uiSettings.load().then(
        () => {},
        () => {},
      ),
    userMenuPosition,
    computedUserMenuPosition,
    initMenuPosition() {
      userMenuPosition.value = oneOf(menuPositions, stored('menu_position')) ?? 'auto'
    },
    async changeMenuPosition(position: MenuPosition) {
      userMenuPosition.value = position
      await store('menu_position', position)
    },
    userEntryPage,
    computedEntryPageUrl: computed(() => pageUrls[userEntryPage.value]),
    initEntryPage() {
      const fallback = useCustomerStore().customer.isCloudPlan() ? 'cloud' : 'hosting'
      userEntryPage.value = oneOf(entryPages, stored('entry_page')) ?? fallback
    },
    async changeEntryPage(page: EntryPage) {
      await store('entry_page', page)
      userEntryPage.value = page
    },
  }
})

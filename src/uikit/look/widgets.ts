import { shallowRef, type App } from 'vue'
import type { VuetifyOptions } from 'vuetify'
import { findTyped } from '@/core/text/search'
import { closeOnScroll, holdPage } from '../dialogs/widgetDialogs'
import { themeColors, themeVariables, type ThemeName } from './theme'

/** A hint that came with the focus would go with it, and move the button below from under the finger that presses it. */
const hints = { hideDetails: 'auto', persistentHint: true }
const field = { variant: 'outlined', density: 'compact', color: 'primary', ...hints }
/** A choice counts as soon as the list is there. The widget set's own transition takes no press for 240 ms. */
const list = { transition: 'menu' }
/**
 * `filteredOrder`: after a whole name is typed, Enter or Tab takes that entry, not the first one that contains it. `scrim`: the
 * next press goes to the button beside the field, and the open list must not swallow it.
 */
const search = { ...field, ...list, customFilter: findTyped, filteredOrder: 'prefix', VMenu: { scrim: false } }
const control = { density: 'compact', color: 'primary', ...hints }

/** Opened from a menu, a dialog that captures the focus would take it from the field or button meant to have it. */
const dialog = { scrollStrategy: holdPage, captureFocus: false }

/** In px, where the styles have them in rem: with a larger font in the browser's settings there is room for fewer columns. */
function thresholds() {
  const ruler = document.body.appendChild(document.createElement('div'))
  ruler.style.width = '1rem' // the page's own font size won't do: the settings' smallest size raises that alone
  const rem = parseFloat(getComputedStyle(ruler).width)
  ruler.remove()
  return { xs: 0, sm: 40 * rem, md: 48 * rem, lg: 64 * rem, xl: 80 * rem }
}

/** What the widget set is created with. */
export const widgetSetOptions = () =>
  ({
    display: { mobileBreakpoint: 'sm', thresholds: thresholds() },
    defaults: {
      VDialog: dialog,
      VBottomSheet: dialog,
      VMenu: { ...list, scrollStrategy: closeOnScroll, scrim: 'rgba(0, 0, 0, 0)' },
      VTooltip: { eager: false }, // a closed one would be an element without a name
      VBtn: { variant: 'flat', color: 'primary', height: 36, rounded: '4px' },
      VTextField: field,
      VSelect: { ...field, ...list },
      VTextarea: field,
      VAutocomplete: search,
      VCombobox: search,
      VFileInput: field,
      VCheckbox: control,
      VCheckboxBtn: { density: 'compact', color: 'primary' },
      VRadioGroup: control,
      VTabs: { density: 'compact', color: 'primary' },
      VTab: { ripple: false },
      VSwitch: { ...control, color: 'success', inset: true },
    },
    theme: {
      defaultTheme: 'light',
      themes: {
        light: { dark: false, colors: themeColors.light, variables: themeVariables },
        dark: { dark: true, colors: themeColors.dark, variables: themeVariables },
      },
    },
  }) satisfies VuetifyOptions

const themeName = shallowRef<ThemeName>('light')

/** The widget set's theme, now or as soon as it is there. */
export const setWidgetTheme = (name: ThemeName) => void (themeName.value = name)

const installed = new WeakMap<App, Promise<void>>()

/** Loads the widget set and gives it to the application, once. The sign-in page does without it. */
export function installWidgetSet(app: App) {
  let installing = installed.get(app)
  if (!installing) {
    installing = import('./widgetSet').then(({ addWidgetSet }) => addWidgetSet(app, themeName))
    installing.catch(() => installed.delete(app)) // the next caller tries again
    installed.set(app, installing)
  }
  return installing
}

import 'vuetify/styles/core'
import { watch, type App, type Ref } from 'vue'
import { createVuetify } from 'vuetify'
import { aliases, mdi } from 'vuetify/iconsets/mdi-svg'
import { en, ru } from 'vuetify/locale'
import { currentLocale } from '@/core/text/i18n'
import { guideFocus } from '../dialogs/widgetDialogs'
import type { ThemeName } from './theme'
import { widgetSetOptions } from './widgets'

type Texts = { [name: string]: string | Texts }
const texts: Texts = { en, ru }

/** The widgets' own look-up copies all their texts, in both languages, before it finds the first one. */
function widgetText(key: string, ...values: unknown[]) {
  const [prefix, ...path] = key.split('.')
  const found = path.reduce<Texts[string] | undefined>(
    (part, name) => (typeof part === 'object' ? part[name] : undefined),
    texts[currentLocale()],
  )
  const text = prefix === '$vuetify' && typeof found === 'string' ? found : key
  return text.replace(/\{(\d+)\}/g, (place, index) => String(values[index] ?? place))
}

/** The arrow of selects: chevronDown-16-outlined, as on all other buttons that open a list. */
const dropdown =
  'svg:M7.146 9.646a.5.5 0 0 1 .708 0L12 13.793l4.146-4.147a.5.5 0 0 1 .708.708l-4.5 4.5a.5.5 0 0 1-.708 0l-4.5-4.5a.5.5 0 0 1 0-.708'

/** Gives the application the widget set, in the panel's theme and language. */
export function addWidgetSet(app: App, themeName: Readonly<Ref<ThemeName>>) {
  const widgetSet = createVuetify({
    ...widgetSetOptions(),
    icons: { defaultSet: 'mdi', aliases: { ...aliases, dropdown }, sets: { mdi } },
    locale: { locale: currentLocale() },
  })
  widgetSet.locale.t = widgetText
  const { n: formatNumber } = widgetSet.locale
  // The numbers of a list's pages. A phone needs 50 ms before the browser writes its first number.
  widgetSet.locale.n = (value) => (value < 1000 ? String(value) : formatNumber(value))
  watch(themeName, (name) => void widgetSet.theme.change(name), { immediate: true })
  watch(currentLocale, (locale) => (widgetSet.locale.current.value = locale))
  guideFocus()
  app.use(widgetSet)
}

import 'vuetify/styles/core'
import { watch, type Ref } from 'vue'
import { createVuetify } from 'vuetify'
import { aliases, mdi } from 'vuetify/iconsets/mdi-svg'
import type { ThemeName } from './theme'
import { widgetSetOptions } from './widgets'

export function createWidgetSet(themeName: Readonly<Ref<ThemeName>>) {
  const widgetSet = createVuetify({
    ...widgetSetOptions(),
    icons: { defaultSet: 'mdi', aliases, sets: { mdi } },
  })
  watch(themeName, (name) => void widgetSet.theme.change(name), { immediate: true })
  return widgetSet
}

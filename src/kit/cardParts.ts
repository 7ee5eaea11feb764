/*
 * Makes the parts of a card from one factory, each a tag of the caller's choice with the theme's
 * classes for that part. A part with an override renders its slot through `ZrThemeProvider`
 * instead of directly.
 */
import { defineComponent, h, type SlotsType } from 'vue'
import { useUiKitTheme } from './context'
import { uiKitClass, type KitTheme } from './theme'
import ZrThemeProvider from './ZrThemeProvider.vue'

const part = (name: string, partName: string, override?: KitTheme) =>
  defineComponent({
    name,
    props: { tag: { type: String, default: 'div' } },
    slots: Object as SlotsType<{ default: void }>,
    setup(props, { slots }) {
      const theme = useUiKitTheme()
      // The theme is read inside the render function, so a change of theme renews the classes.
      return () =>
        h(
          props.tag,
          { class: uiKitClass(theme.value, 'card', partName, props) },
          override ? h(ZrThemeProvider, { as: false, override }, slots) : slots.default?.(),
        )
    },
  })

export const ZrCardTitle = part('ZrCardTitle', 'title')
export const ZrCardSubtitle = part('ZrCardSubtitle', 'subtitle')
export const ZrCardText = part('ZrCardText', 'text')
/** Its buttons are quiet unless they say otherwise. */
export const ZrCardActions = part('ZrCardActions', 'actions', {
  components: { button: { defaults: { root: { variant: 'text', slim: true } } } },
})

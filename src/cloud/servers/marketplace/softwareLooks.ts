/** What the cards of the configurator and of the catalogue share. */
import { t } from '@/core/text/i18n'
import type { SoftwareEntry } from './software'

export const unavailableText = () =>
  t('Установка сейчас ограничена по техническим причинам. Выберите альтернативу или загрузите свой образ')

/** A background in the product's own colours, if it has both. */
export function glowOf(software?: SoftwareEntry) {
  const { primary_color, secondary_color } = software?.metadata ?? {}
  // The colours come from outside and go into a style: nothing but colours may.
  const areColors = [primary_color, secondary_color].every((color) => color && CSS.supports('color', color))
  return areColors ? `radial-gradient(65% 85% at 50% 100%, ${secondary_color}, ${primary_color})` : undefined
}

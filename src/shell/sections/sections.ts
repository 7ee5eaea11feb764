import type { Section } from './defineSection'

/** Every section of the panel; a new one needs nothing but its `section.ts`. */
export const sections = Object.values(
  import.meta.glob<Section>('/src/**/section.ts', { eager: true, import: 'default' }),
)

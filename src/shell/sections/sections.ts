import type { Section } from './defineSection'

/** Every section of the panel. A new one is found by its `section.ts`, and open once `core/features.ts` names it. */
export const sections = Object.values(
  import.meta.glob<Section>('/src/**/section.ts', { eager: true, import: 'default' }),
)

import type { TextSource } from '@/core/text/i18n'

/** For the section's screens and for the dialogs that other sections open. */
export const texts: TextSource = () => import('./en.json')

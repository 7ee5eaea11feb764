import type { TextSource } from '@/core/text/i18n'

export const texts: TextSource = () => import('./en.json')

import type { TextSource } from '@/core/i18n'

export const texts: TextSource = () => import('./en.json')

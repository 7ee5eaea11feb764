import type { TextSource } from '@/core/text/i18n'

export const texts: TextSource = async () => (await import('./english')).english()

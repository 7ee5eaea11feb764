import { withSeoTexts } from '@/seo'

export const english = () => withSeoTexts(import('./en.json'))

export const texts = () => import('./en.json')

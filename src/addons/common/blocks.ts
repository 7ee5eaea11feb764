export interface PromoPoint {
  icon: string
  text: string
  /** The chip's tooltip. */
  description: string
}
export interface PromoText {
  title: string
  description: string
  startText: string
}
export interface PromoPicture {
  src: string
  alt: string
}
export interface RelatedService {
  path: string
  title: string
  description: string
  chips: { text: string; icon: string }[]
  linkText: string
}
export interface FaqItem {
  question: string
  answer: string
}

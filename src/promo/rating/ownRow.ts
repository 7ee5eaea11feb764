/**
 * Scrolls smoothly to the element with this id, if present.
 */
export const ownRowId = 'new-year-promo-self'

export const scrollToOwnRow = () => document.getElementById(ownRowId)?.scrollIntoView({ behavior: 'smooth' })

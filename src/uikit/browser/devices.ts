const agent = globalThis.navigator?.userAgent ?? ''

/** Nearly every browser calls itself "Safari"; the others name themselves beside it. */
export const isSafari = /Safari\//.test(agent) && !/Chrom|CriOS|FxiOS|EdgiOS|OPT\/|YaBrowser|Android/.test(agent)

const isPortableSystem = /iPhone|iPad|iPod|Android|BlackBerry|BB10|Windows Phone|IEMobile/.test(agent)

/** Asked anew by each caller, since a window can be resized. */
export const useDeviceType = () => ({
  isPortableDevice: isPortableSystem || navigator.maxTouchPoints > 0,
  isTablet: isPortableSystem && window.innerWidth >= 640,
})

export const wantsLessMotion = () => matchMedia('(prefers-reduced-motion: reduce)').matches

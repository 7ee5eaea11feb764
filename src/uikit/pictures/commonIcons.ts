import { keepIcons } from './icons'

declare const __COMMON_ICONS__: Record<string, string>

/** For the frame of the signed-in pages: what nearly all of them show comes along with it. */
export const keepCommonIcons = () => keepIcons(__COMMON_ICONS__)

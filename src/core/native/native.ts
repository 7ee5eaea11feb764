/** The phone's services as the panel sees them. In the phone app `capacitor.ts` stands behind them, in browser tests a fake. */
export type Platform = 'web' | 'ios' | 'android'
export type Release = () => void

interface LocalNotification {
  id: number
  title: string
  body: string
  /** When it shows, in ms since the epoch. */
  at: number
  /** Path of the panel that a tap opens. */
  url?: string
}

export interface NativeBridge {
  platform: 'ios' | 'android'
  preferences: {
    get(key: string): Promise<string | null>
    set(key: string, value: string): Promise<void>
    remove(key: string): Promise<void>
    keys(): Promise<string[]>
    clear(): Promise<void>
  }
  push: {
    /** Asks the customer; true when granted. */
    requestPermission(): Promise<boolean>
    register(): Promise<void>
    onToken(listener: (token: string) => void): Release
    onError(listener: (error: unknown) => void): Release
    onMessage(listener: (message: { title?: string; body?: string }) => void): Release
  }
  localNotifications: {
    schedule(notification: LocalNotification): Promise<void>
    onTap(listener: (url: string | undefined) => void): Release
  }
  hideSplash(): Promise<void>
  setStatusBar(bar: { overlay: boolean; text: 'dark' | 'light'; background: string }): Promise<void>
  browser: {
    /** The in-app browser. */
    open(url: string): Promise<void>
    openSystem(url: string): Promise<void>
    onSystemClosed(listener: () => void): Release
  }
  keyboard: {
    onShow(listener: (height: number) => void): Release
    onHide(listener: () => void): Release
  }
  app: {
    version(): Promise<string>
    /** The app came to the front (true) or went to the back. */
    onActive(listener: (active: boolean) => void): Release
  }
  /** Saves a file and offers it to the customer. */
  saveFile(name: string, content: Blob): Promise<void>
  webAuthn: {
    isSupported(): Promise<boolean>
    create(options: object): Promise<object>
    get(options: object): Promise<object>
  }
}

declare global {
  interface Window {
    /** Set by the phone shell or by a test before the panel starts. */
    ZORUN_NATIVE?: NativeBridge
    Capacitor?: { isNativePlatform?(): boolean }
  }
}

let bridge: NativeBridge | undefined = globalThis.window?.ZORUN_NATIVE

/** The phone's services; absent in a browser. */
export const native = () => bridge
export const platform = (): Platform => bridge?.platform ?? 'web'
export const isNative = () => bridge !== undefined

export const setNativeBridge = (next: NativeBridge | undefined) => void (bridge = next)

/** The first step of the start-up: everything later asks `native()`. */
export async function loadNativeBridge() {
  if (!bridge && window.Capacitor?.isNativePlatform?.()) bridge = (await import('./capacitor')).capacitorBridge
}

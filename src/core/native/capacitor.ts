/** The phone's services through Capacitor. Loaded inside the phone app only. */
import { App } from '@capacitor/app'
import { Capacitor, registerPlugin, type PluginListenerHandle } from '@capacitor/core'
import { Directory, Filesystem } from '@capacitor/filesystem'
import {
  DefaultSystemBrowserOptions,
  DefaultWebViewOptions,
  InAppBrowser,
  iOSAnimation,
  iOSViewStyle,
  ToolbarPosition,
} from '@capacitor/inappbrowser'
import { Keyboard } from '@capacitor/keyboard'
import { LocalNotifications } from '@capacitor/local-notifications'
import { Preferences } from '@capacitor/preferences'
import { PushNotifications } from '@capacitor/push-notifications'
import { SplashScreen } from '@capacitor/splash-screen'
import { StatusBar, Style } from '@capacitor/status-bar'
import type { NativeBridge, Release } from './native'

/** Web views don't offer passkeys of the phone, so the app brings this plug-in of its own. */
const WebAuthn = registerPlugin<
  Omit<NativeBridge['webAuthn'], 'isSupported'> & { isSupported(): Promise<{ value: boolean }> }
>('WebAuthn')

/** Capacitor hands out a listener's handle later; it may be released before. */
function releaseOf(handle: Promise<PluginListenerHandle>): Release {
  return () => void handle.then((listener) => listener.remove())
}

/** In bytes. Of more than 400 MB at once `readAsDataURL` makes an empty text, and says nothing. */
const pieceSize = 3 * 2 ** 20

function toBase64(content: Blob) {
  return new Promise<string>((resolve, reject) => {
    const reader = new FileReader()
    reader.onload = () => resolve((reader.result as string).split(',')[1] ?? '')
    reader.onerror = () => reject(reader.error)
    reader.readAsDataURL(content)
  })
}

export const capacitorBridge: NativeBridge = {
  platform: Capacitor.getPlatform() === 'ios' ? 'ios' : 'android',
  preferences: {
    get: async (key) => (await Preferences.get({ key })).value,
    set: (key, value) => Preferences.set({ key, value }),
    remove: (key) => Preferences.remove({ key }),
    keys: async () => (await Preferences.keys()).keys,
    clear: () => Preferences.clear(),
  },
  push: {
    requestPermission: async () => (await PushNotifications.requestPermissions()).receive === 'granted',
    register: () => PushNotifications.register(),
    onToken: (listener) => releaseOf(PushNotifications.addListener('registration', (token) => listener(token.value))),
    onError: (listener) => releaseOf(PushNotifications.addListener('registrationError', listener)),
    onMessage: (listener) => releaseOf(PushNotifications.addListener('pushNotificationReceived', listener)),
  },
  localNotifications: {
    async schedule({ id, title, body, at, url }) {
      const isExactNotification = false // or Android opens its settings first, at every message
      const schedule = { at: new Date(at) }
      await LocalNotifications.schedule({
        notifications: [{ id, title, body, schedule, extra: { url }, sound: 'default', isExactNotification }],
      })
    },
    onTap: (listener) =>
      releaseOf(
        LocalNotifications.addListener('localNotificationActionPerformed', ({ notification }) =>
          listener(notification.extra?.url),
        ),
      ),
  },
  hideSplash: () => SplashScreen.hide(),
  async setStatusBar({ overlay, text, background }) {
    await StatusBar.setOverlaysWebView({ overlay })
    await StatusBar.setStyle({ style: text === 'light' ? Style.Dark : Style.Light }) // named after what lies behind the text
    await StatusBar.setBackgroundColor({ color: background })
  },
  browser: {
    open: (url) =>
      InAppBrowser.openInWebView({
        url,
        options: {
          ...DefaultWebViewOptions,
          showURL: true,
          showToolbar: true,
          toolbarPosition: ToolbarPosition.TOP,
          showNavigationButtons: true,
          closeButtonText: 'Close',
          mediaPlaybackRequiresUserAction: false,
          clearCache: false,
          clearSessionCache: false,
          android: { allowZoom: false, hardwareBack: true, pauseMedia: true, isIsolated: true },
          iOS: {
            allowOverScroll: true,
            enableViewportScale: false,
            allowInLineMediaPlayback: false,
            surpressIncrementalRendering: false,
            viewStyle: iOSViewStyle.PAGE_SHEET,
            animationEffect: iOSAnimation.COVER_VERTICAL,
            allowsBackForwardNavigationGestures: true,
          },
        },
      }),
    openSystem: (url) => InAppBrowser.openInSystemBrowser({ url, options: DefaultSystemBrowserOptions }),
    onSystemClosed: (listener) => releaseOf(InAppBrowser.addListener('browserClosed', listener)),
  },
  keyboard: {
    onShow: (listener) =>
      releaseOf(Keyboard.addListener('keyboardWillShow', ({ keyboardHeight }) => listener(keyboardHeight))),
    onHide: (listener) => releaseOf(Keyboard.addListener('keyboardWillHide', listener)),
  },
  app: {
    version: async () => (await App.getInfo()).version,
    onActive: (listener) => releaseOf(App.addListener('appStateChange', ({ isActive }) => listener(isActive))),
  },
  async saveFile(name, content) {
    const wanted = name.replace(/["*/:<>?\\|]/g, '_') // Android refuses these
    const file = { path: wanted, directory: Directory.Documents }
    // "act.pdf", then "act (1).pdf", as browsers do: writing would replace an older file.
    for (let copy = 1; await Filesystem.stat(file).catch(() => false); copy++)
      file.path = wanted.replace(/(.)(\.[^.]*)?$/, `$1 (${copy})$2`)
    try {
      await Filesystem.writeFile({ ...file, data: '' })
      for (let start = 0; start < content.size; start += pieceSize)
        await Filesystem.appendFile({ ...file, data: await toBase64(content.slice(start, start + pieceSize)) })
    } catch (error) {
      await Filesystem.deleteFile(file).catch(() => {})
      throw error
    }
  },
  webAuthn: {
    isSupported: async () => (await WebAuthn.isSupported()).value, // a plug-in answers with records only
    create: (options) => WebAuthn.create(options),
    get: (options) => WebAuthn.get(options),
  },
}

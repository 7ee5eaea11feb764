import type {
  PublicKeyCredentialCreationOptionsJSON,
  PublicKeyCredentialRequestOptionsJSON,
} from '@simplewebauthn/browser'
import { readonly, ref } from 'vue'
import { native } from '@/core/native/native'

const inBrowser = typeof globalThis.PublicKeyCredential === 'function'
const isSupported = ref(false)
let answer: Promise<boolean> | undefined

/** Whether this device can hold passkeys. The phone app asks the phone once. */
const supportsWebAuthn = () =>
  (answer ??= Promise.resolve(native()?.webAuthn.isSupported() ?? inBrowser)
    .catch(() => false)
    .then((supported) => (isSupported.value = supported)))

const loadCeremonies = async () =>
  native() ? (await import('./nativeWebAuthn')).NativeWebAuthn : await import('@simplewebauthn/browser')

/** The customer cancelled the prompt, or no authenticator fits. */
export const isCeremonyCancelled = (error: unknown) =>
  ['ERROR_CEREMONY_ABORTED', 'ERROR_PASSTHROUGH_SEE_CAUSE_PROPERTY'].includes((error as { code?: string }).code ?? '')

/**
 * Passkeys of this device: the browser's own or, in the phone app, the phone's. A ceremony that the customer cancels fails
 * with the code "ERROR_CEREMONY_ABORTED" or "ERROR_PASSTHROUGH_SEE_CAUSE_PROPERTY" on both.
 */
export function useWebAuthn() {
  if (!native()) isSupported.value = inBrowser
  void supportsWebAuthn()
  return {
    /** In the phone app false until the phone has answered. */
    isSupported: readonly(isSupported),
    supportsWebAuthn,
    startRegistration: async (call: { optionsJSON: PublicKeyCredentialCreationOptionsJSON }) =>
      (await loadCeremonies()).startRegistration(call),
    startAuthentication: async (call: { optionsJSON: PublicKeyCredentialRequestOptionsJSON }) =>
      (await loadCeremonies()).startAuthentication(call),
  }
}

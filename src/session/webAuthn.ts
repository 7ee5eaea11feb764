import type {
  PublicKeyCredentialCreationOptionsJSON,
  PublicKeyCredentialRequestOptionsJSON,
} from '@simplewebauthn/browser'
import { readonly, ref } from 'vue'
import { native } from '@/core/native'

const isSupported = ref(typeof globalThis.PublicKeyCredential === 'function')
let isPhoneAsked = false

const loadCeremonies = async () =>
  native() ? (await import('./nativeWebAuthn')).NativeWebAuthn : await import('@simplewebauthn/browser')

/**
 * Passkeys of this device: the browser's own or, in the phone app, the phone's. A ceremony that the customer cancels fails
 * with the code "ERROR_CEREMONY_ABORTED" or "ERROR_PASSTHROUGH_SEE_CAUSE_PROPERTY" on both.
 */
export function useWebAuthn() {
  const phone = native()?.webAuthn
  if (phone && !isPhoneAsked) {
    isPhoneAsked = true
    isSupported.value = false
    phone.isSupported().then(
      (answer) => (isSupported.value = answer),
      () => {},
    )
  }
  return {
    isSupported: readonly(isSupported),
    startRegistration: async (call: { optionsJSON: PublicKeyCredentialCreationOptionsJSON }) =>
      (await loadCeremonies()).startRegistration(call),
    startAuthentication: async (call: { optionsJSON: PublicKeyCredentialRequestOptionsJSON }) =>
      (await loadCeremonies()).startAuthentication(call),
  }
}

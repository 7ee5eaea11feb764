/** Passkeys through the phone's plug-in, with the failures that the browser's layer has. */
import {
  WebAuthnError,
  type AuthenticationResponseJSON,
  type PublicKeyCredentialCreationOptionsJSON,
  type PublicKeyCredentialRequestOptionsJSON,
  type RegistrationResponseJSON,
} from '@simplewebauthn/browser'
import { native } from '@/core/native/native'

type Ceremony = 'registration' | 'authentication'
interface PluginFailure {
  name?: string
  message?: string
  code?: string
  data?: { name?: string }
}

/** What a browser would have raised in the plug-in's place. */
function asBrowserFailure(failure: PluginFailure, ceremony: Ceremony) {
  const { code, data, name, message } = failure
  if (code === 'DOM_ERROR' && data?.name) return new DOMException(message, data.name)
  if (code === 'CANCEL_ERROR') return new DOMException(message, 'NotAllowedError')
  if (ceremony === 'registration' && name === 'NotReadableError') return new DOMException(message, 'InvalidStateError')
  return failure
}

function explain(failure: PluginFailure, ceremony: Ceremony) {
  const cause = asBrowserFailure(failure, ceremony) as Error
  if (cause.name === 'InvalidStateError' && ceremony === 'registration')
    return new WebAuthnError({
      code: 'ERROR_AUTHENTICATOR_PREVIOUSLY_REGISTERED',
      message: 'The authenticator was previously registered',
      cause,
    })
  if (cause.name === 'NotAllowedError')
    return new WebAuthnError({ code: 'ERROR_PASSTHROUGH_SEE_CAUSE_PROPERTY', message: cause.message, cause })
  if (cause.name === 'UnknownError')
    return new WebAuthnError({
      code: 'ERROR_AUTHENTICATOR_GENERAL_ERROR',
      message: `The authenticator was unable to process the specified options, or could not create a new ${
        ceremony === 'registration' ? 'credential' : 'assertion signature'
      }`,
      cause,
    })
  return cause
}

async function run<Result>(ceremony: Ceremony, start: () => Promise<object>) {
  try {
    return (await start()) as Result
  } catch (failure) {
    throw explain(failure as PluginFailure, ceremony)
  }
}

export const NativeWebAuthn = {
  supportsWebAuthn: () => native()!.webAuthn.isSupported(),
  startRegistration: ({ optionsJSON }: { optionsJSON: PublicKeyCredentialCreationOptionsJSON }) =>
    run<RegistrationResponseJSON>('registration', () => native()!.webAuthn.create(optionsJSON)),
  startAuthentication: ({ optionsJSON }: { optionsJSON: PublicKeyCredentialRequestOptionsJSON }) =>
    run<AuthenticationResponseJSON>('authentication', () => native()!.webAuthn.get(optionsJSON)),
}

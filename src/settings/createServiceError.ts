import { accept, RefusalError } from '@/core/errors/refusals'

/**
 * A refusal of the settings services, which explain themselves where `texts` has nothing for the code. One with a code
 * belongs under `field`, if there is one.
 */
export function createServiceError<Code extends string>(
  name: string,
  texts: Partial<Record<NoInfer<Code>, string>>,
  { code, message }: { code?: Code; message?: string } = {},
  field?: string,
) {
  const text = (code && texts[code]) || message || new RefusalError().message
  const error = new RefusalError<string>(code, code ? { [code]: { text, field } } : {})
  return Object.assign(error, { name, message: text })
}

/** `accept` for the settings services: what success brings, or their refusal. */
export const acceptSetting = <Done, Code extends string>(
  request: Promise<{ success?: Done; error?: { code?: Code; message?: string } }>,
  name: string,
  texts: Partial<Record<NoInfer<Code>, string>> = {},
  field?: string,
) => accept(request, 'success', (error) => createServiceError(name, texts, error, field))

/** A dialog's content is made anew for each opening. What shall be there again next time is kept by its DialogHost. */
import { inject, provide, reactive, type InjectionKey } from 'vue'

const draftsKey: InjectionKey<Map<string, object>> = Symbol('dialog drafts')

export const provideDrafts = () => provide(draftsKey, new Map())

/** What was left under `key` by an earlier opening, else `empty`. Without a key nothing is kept. */
export function useDraft<Draft extends object>(key: string | undefined, empty: Draft) {
  const drafts = inject(draftsKey, undefined)
  if (key && !drafts?.has(key)) drafts?.set(key, empty)
  return reactive((key && (drafts?.get(key) as Draft | undefined)) || empty)
}

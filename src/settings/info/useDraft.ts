import { reactive, watch } from 'vue'

/** A form's copy of a record. What the customer has left alone follows the record, e.g. after a save in another tab. */
export function useDraft<Fields extends object>(stored: () => Fields) {
  const draft = reactive({ ...stored() }) as Fields
  const names = Object.keys(draft) as (keyof Fields)[]

  watch(stored, (newest, before) => {
    for (const name of names) if (draft[name] === before[name]) draft[name] = newest[name]
  })

  const edited = () =>
    Object.fromEntries(
      names.filter((name) => draft[name] !== stored()[name]).map((name) => [name, draft[name]]),
    ) as Partial<Fields>

  return { draft, edited }
}

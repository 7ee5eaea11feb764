import { nextTick, reactive } from 'vue'

/** Leads the customer to what needs a correction, once its message is there. */
export const focusFirstError = () =>
  void nextTick(() => document.querySelector<HTMLElement>('[aria-invalid=true]')?.focus())

/** What is wrong with each field of a form. A field is judged when it is left (`check`), all of them on submit (`checkAll`). */
export function useFieldRules<Name extends string>(rules: Record<Name, () => true | string>) {
  const names = Object.keys(rules) as Name[]
  const errors = reactive(Object.fromEntries(names.map((name) => [name, '']))) as Record<Name, string>

  function check(name: Name) {
    const result = rules[name]()
    errors[name] = result === true ? '' : result
    return result === true
  }
  function checkAll() {
    const passed = names.map(check).every(Boolean)
    if (!passed) focusFirstError()
    return passed
  }
  return { errors, check, checkAll }
}

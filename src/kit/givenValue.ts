import { computed, shallowRef, watch } from 'vue'

/** A value of the caller's own type, handed back as it came: any handler and any `v-model` takes it. */
export type CallersValue = never

/** A value that the parent decides wherever it gives one, and that the component keeps itself otherwise. */
export function useGivenValue<Value>(given: () => Value | undefined, change: (value: Value) => void, first?: Value) {
  const own = shallowRef(given() ?? first)
  watch(given, (value) => (own.value = value))
  return computed<Value>({
    get: () => (given() ?? own.value) as Value,
    set(value) {
      own.value = value
      change(value)
    },
  })
}

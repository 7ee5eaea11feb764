import { camelize, computed, getCurrentInstance, shallowRef, watch, type WritableComputedRef } from 'vue'

/** A two-way value that also works when the parent binds nothing: then the component keeps it. */
export function useModelProxy<Props extends object, Name extends keyof Props & string, Value = Props[Name]>(
  props: Props,
  name: Name,
  fallback?: Props[Name],
  read: (raw: Props[Name]) => Value = (raw) => raw as unknown as Value,
  write: (value: Value) => Props[Name] = (value) => value as unknown as Props[Name],
): WritableComputedRef<Value> {
  const instance = getCurrentInstance()!
  const own = shallowRef(props[name] === undefined ? (fallback as Props[Name]) : props[name])
  const isControlled = () => {
    const given = Object.keys(instance.vnode.props ?? {}).map(camelize)
    return given.includes(name) && given.includes(camelize(`onUpdate:${name}`))
  }
  watch(
    () => props[name],
    (value) => {
      if (!isControlled()) own.value = value
    },
  )
  const raw = () => {
    const given = props[name] // read in any case, so that a change is noticed
    return isControlled() ? given : own.value
  }
  return computed({
    get: () => read(raw()),
    set(value) {
      const next = write(value)
      const current = raw()
      if (current === next || read(current) === value) return
      own.value = next
      instance.emit(`update:${name}`, next)
    },
  })
}

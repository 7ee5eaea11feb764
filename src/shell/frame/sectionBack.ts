import {
  inject,
  onActivated,
  onDeactivated,
  onScopeDispose,
  provide,
  shallowRef,
  type InjectionKey,
  type ShallowRef,
} from 'vue'

type Back = () => unknown
const key: InjectionKey<ShallowRef<Back | undefined>> = Symbol('section back')

/** For the section frame: the way back that a screen inside it has taken over, if any. */
export function provideSectionBack() {
  const taken = shallowRef<Back>()
  provide(key, taken)
  return taken
}

/** A screen inside a section frame decides where "Назад" leads for as long as it is shown. */
export function useSectionBack(back: Back) {
  const taken = inject(key, undefined)
  if (!taken) return
  const take = () => (taken.value = back)
  // The next screen may have set its own way back already: that one stays.
  const giveUp = () => taken.value === back && (taken.value = undefined)
  take()
  onActivated(take)
  onDeactivated(giveUp)
  onScopeDispose(giveUp)
}

import { computed, reactive, watch, type Ref } from 'vue'
import { chosenChips, modeOf, type CronField, type CronMode } from './cronFields'
import { cronRules } from './cronRules'

const nothingEntered = () => ({ step: '', text: '', chips: [] as number[] })

/** What is entered in the menu of one field. The field gets it as soon as, and only while, it is valid. */
export function useTimeChoice(field: Ref<CronField>, value: Ref<string>) {
  const choice = reactive({ mode: undefined as CronMode | undefined, ...nothingEntered() })

  /** At most one of the three is filled. A field that was only clicked into, or is empty yet, changes nothing. */
  const entered = computed(() => {
    const written = choice.step
      ? `*/${choice.step}`
      : choice.chips.join(',') || choice.text.trim().replace(/\s*([,-])\s*/g, '$1')
    return written || (choice.mode === 'every' ? '*' : value.value)
  })
  const fault = computed(() => {
    // A stored value that our rules don't know, such as "05", must not keep its task from being saved.
    if (entered.value === value.value) return undefined
    const { step } = choice
    // The rule of the field would take "5,10" for a step and a value.
    const verdict = cronRules[field.value.name](step && !/^\d+$/.test(step) ? '' : entered.value)
    return verdict === true ? undefined : verdict
  })

  function read() {
    const mode = modeOf(value.value)
    Object.assign(choice, nothingEntered(), { mode })
    if (mode === 'interval') choice.step = value.value.slice(2)
    else if (mode === 'custom' && field.value.chips) choice.chips = chosenChips(field.value, value.value)
    else if (mode === 'custom') choice.text = value.value
  }
  read()
  // What the menu has written itself stays as it was typed.
  watch(value, () => value.value === entered.value || read())

  function choose(mode: CronMode, entry?: Partial<typeof choice>) {
    const isOther = mode !== choice.mode
    if (isOther) Object.assign(choice, nothingEntered())
    Object.assign(choice, entry, { mode })
    if (!fault.value && (isOther || entry)) value.value = entered.value
  }

  function toggleChip(chip: number) {
    const others = choice.chips.filter((other) => other !== chip)
    const chips = choice.chips.includes(chip) ? others : [...others, chip].sort((a, b) => a - b)
    if (chips.length) choose('custom', { chips }) // with no chip left the field would be "*": every month
  }

  /** A wrong entry stays in sight until it is mended. */
  const settle = () => void (fault.value || read())

  return { choice, fault, choose, toggleChip, settle }
}

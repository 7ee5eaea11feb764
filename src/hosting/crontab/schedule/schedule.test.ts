import { expect, test } from 'vitest'
import { nextTick, ref } from 'vue'
import { cronFields, describeCronField, shortenCronValue, summarizeCronField } from './cronFields'
import { createDefaultTask, cronRules, taskFieldsOf, withValidSchedule } from './cronRules'
import { useTimeChoice } from './useTimeChoice'

const fieldOf = (name: string) => cronFields().find((field) => field.name === name)!

test.each([
  ['minutes', '0 59 1-5,7 */5,10 *,5 */59', '60 05 00 5-5 10-5 1-5/2 */0 */60 1,,2 1-2-3 -1'],
  ['hours', '0 23 */23 9-18', '24 */0 */24'],
  ['day_of_month', '1 31 */31', '0 32'],
  ['month', '1 12 2-11', '0 13 jan'],
  ['day_of_week', '7 1-5 1,3,5', '0 8 5-1'],
] as const)('the rule of %s', (field, valid, invalid) => {
  const passes = (text: string) => cronRules[field](text) === true
  expect(valid.split(' ').filter((text) => !passes(text))).toEqual([])
  expect([...invalid.split(' '), '', '1, 2'].filter(passes)).toEqual([])
})

test.each([
  ['minutes', '*/5', 'Каждую 5-ю минуту', 'Каждые 5 мин.'],
  ['minutes', '*/21', 'Каждую 21-ю минуту', 'Каждую 21 мин.'],
  ['minutes', '*/5,10', 'Минуты: */5,10', '*/5,10'],
  ['minutes', '1-5/2', 'Минуты: 1-5/2', '1-5/2'],
  ['hours', '1', 'В указанные часы: 1', '1'],
  ['day_of_week', '*', 'В любой день недели', 'Каждый день'],
  ['day_of_week', '1-3,7', 'В указанные дни: Пн., Вт., Ср., Вс.', '1-3,7'],
  ['day_of_week', '0,6', 'В указанные дни: Сб., Вс.', '0,6'],
])('%s "%s" in words', (name, value, summary, description) => {
  expect(summarizeCronField(fieldOf(name), value)).toBe(summary)
  expect(describeCronField(fieldOf(name), value)).toBe(description)
})

test('a long value is shortened to its ends', () => {
  expect(['0,5,55', '1-4,8,10-20', '10-20'].map(shortenCronValue)).toEqual(['0…55', '1…20', '10…'])
})

test('a wrong entry never reaches the field, and another mode begins empty', async () => {
  const value = ref('1')
  const { choice, fault, choose } = useTimeChoice(ref(fieldOf('minutes')), value)
  choose('interval', { step: '15' })
  await nextTick()
  for (const step of ['60', '5,10']) {
    choose('interval', { step })
    expect([value.value, fault.value]).toEqual(['*/15', 'Некорректное значение'])
  }
  choose('custom')
  await nextTick()
  expect([value.value, fault.value, choice.mode, choice.step]).toEqual(['*/15', undefined, 'custom', ''])
})

test('a stored value that fails our rule is no fault until it is changed', () => {
  const { fault, choose } = useTimeChoice(ref(fieldOf('minutes')), ref('05'))
  expect(fault.value).toBeUndefined()
  choose('custom', { text: '06' })
  expect(fault.value).toBe('Некорректное значение')
})

test('blanks between listed values mean nothing, but two numbers stay two', () => {
  const value = ref('1')
  const { fault, choose } = useTimeChoice(ref(fieldOf('minutes')), value)
  choose('custom', { text: ' 0, 15 - 30 ' })
  expect([value.value, fault.value]).toEqual(['0,15-30', undefined])
  choose('custom', { text: '1 5' })
  expect(fault.value).toBe('Некорректное значение')
})

test('the first chip counts, and chips are written in calendar order', () => {
  const value = ref('*')
  const { toggleChip } = useTimeChoice(ref(fieldOf('month')), value)
  const written = [10, 2, 10, 2].map((chip) => (toggleChip(chip), value.value))
  expect(written).toEqual(['10', '2,10', '2', '2'])
})

test('a schedule from elsewhere, which the rules do not know, stays as it is; what was typed wrong does not', () => {
  const task = { ...createDefaultTask(), minutes: '1-59/2', day_of_week: '0' }
  expect(withValidSchedule({ ...task, hours: '99' }, task)).toEqual({ ...task, hours: createDefaultTask().hours })
})

test('a schedule that the panel writes in numbers can be shown and edited', () =>
  expect(taskFieldsOf({ ...createDefaultTask(), day_of_month: 5 } as never)).toMatchObject({ day_of_month: '5' }))

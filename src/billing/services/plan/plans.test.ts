import { expect, test } from 'vitest'
import { getAccountPlanGroup, MAX_INT32, PlanGroup, sliderOf, withSliderAt } from './plans'

const sites = {
  type: 'plan_multi_dom',
  plan_value: 10,
  cust_options_value: 7,
  count: 5,
  step: 1,
  max_qty: 4,
  fast_add_adoption_id: 3,
}

test('the group of an account', () => {
  expect(getAccountPlanGroup(true, true, [])).toBe(PlanGroup.Vip)
  expect(getAccountPlanGroup(false, false, [{ id: 1, name: 'VPS' }])).toBe(PlanGroup.Vps)
  expect(getAccountPlanGroup(false, false, [])).toBe(PlanGroup.Regular)
})

test.each([
  [{}, { min: 12, max: 32, step: 5, value: 17, isDisabled: false }],
  [{ max_qty: 0 }, { min: 12, max: 12, value: 17, isDisabled: true }],
  [{ locked: true }, { value: 17, isDisabled: true }],
  [{ has_custom_options: true }, { value: 17, isDisabled: true }],
  [{ total_value: MAX_INT32 }, { value: 17, isDisabled: true }],
  [{ count: 0 }, { min: 10, max: 10 }],
])('the slider of an option with %j', (facts, slider) => {
  expect(sliderOf({ ...sites, ...facts })).toMatchObject(slider)
})

test('steps count from the baseline and leave the other options as they are', () => {
  const earlier = { fast_options: { plan_cp: { 9: 2 }, plan_multi_dom: { 3: 2 } } }
  const moved = { ...sites, cust_options_value: 17 }
  expect(withSliderAt(earlier, [sites], moved, 12)).toEqual({
    fast_options: { plan_cp: { 9: 2 }, plan_multi_dom: { 3: -1 } },
  })
  expect(withSliderAt(undefined, [sites], { ...sites, step: 0 }, 22)).toEqual({
    fast_options: { plan_multi_dom: { 3: 0 } },
  })
  expect(withSliderAt(earlier, [sites], { ...sites, fast_add_adoption_id: undefined }, 22)).toBeUndefined()
})

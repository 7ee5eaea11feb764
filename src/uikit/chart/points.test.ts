import { expect, it } from 'vitest'
import { toChartPoints, toDayChartPoints } from './points'

it.each([
  ['2024-05-01 10:00:00', '2024-05-01T07:00:00Z'],
  ['2024-05-01T10:00', '2024-05-01T07:00:00Z'],
  ['2024-05-01', '2024-04-30T21:00:00Z'],
])('reads %s at +03:00', (time, moment) =>
  expect(toChartPoints([[time, 2.5]])).toEqual([{ x: Date.parse(moment), y: 2.5 }]),
)

it('picks a day by the texts', () => {
  const series = ['2024-05-01 23:00', '2024-05-02 00:00'].map((time, index): [string, number] => [time, index])
  expect(toDayChartPoints(series, '2024-05-01').map(({ y }) => y)).toEqual([0])
})

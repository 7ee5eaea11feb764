import { expect, test } from 'vitest'
import { formatModelContextSize, isNumericParameterValid, useAiModelCard } from './useAiModelCard'

test.each([
  [0, '0 ткн.'],
  [1500, '2K ткн.'],
  ['128000', '128K ткн.'],
  [999_999, '1\u00a0000K ткн.'],
  [1_048_576, '1,0M ткн.'],
  [2_000_000, '2M ткн.'],
])('a context of %s tokens reads %s', (size, text) => expect(formatModelContextSize(size)).toBe(text))

test.each([
  [{ max: 2, step: 0.1 }, 0.3, true],
  [{ max: 2, step: 0.1 }, 2.05, false],
  [{ max: 2, step: 0.1 }, 0.25, false],
  [{ max: '10', integer_only: true }, 3, true],
  [{ max: 10, integer_only: true }, '3', false],
  [{ max: 10, step: 0.5, integer_only: true }, 3, false],
  [{ max: 10, step: 0 }, 0, false],
])('%o allows %s: %s', (spec, value, isValid) => expect(isNumericParameterValid(spec, value)).toBe(isValid))

test.each([
  ['https://static.example/logos/Ridge_2.SVG?v=1#a', 'Ridge_2'],
  ['/logos/ridge.png', ''],
  ['/logos/../ridge 2.svg', ''],
])('the logo %s is the icon "%s"', (logo_url, icon) => {
  const { getModelLogo } = useAiModelCard({ developers: () => [{ code: 'a', logo_url }] })
  expect(getModelLogo({ developer_code: 'a' })).toBe(icon)
})

test('a hidden tag is no badge, and still finds its model', () => {
  const card = useAiModelCard({ tags: () => [{ code: 'code', filter_title: [{ locale: 'RU', value: 'Для кода' }] }] })
  const model = { tag: [{ code: 'code' }, { code: 'unknown', is_visible: true }] }
  expect(card.getModelMetadata(model).badges).toEqual([])
  expect(card.isModelMetadataMatched(model, ' КОДА ')).toBe(true)
  expect(card.isModelMetadataMatched(model, 'текст')).toBe(false)
})

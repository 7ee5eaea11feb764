import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, test, vi } from 'vitest'
import { createCustomerModel, type ReceivedCustomer } from '@/session/customerModel'
import { billingCompensationText } from './billingCompensation'

beforeEach(() => {
  setActivePinia(createPinia())
  vi.useFakeTimers({ now: new Date(2026, 10, 20) })
})

const text = (record: ReceivedCustomer, notice: object) =>
  billingCompensationText(
    createCustomerModel({
      registerDate: '2025-03-01',
      ...record,
      userNotice: { billing_compensation_2026: notice },
    }),
  )

test('the compensation is told to those who get it, with their own terms, until it ends', () => {
  const regular = text({}, { groups: ['vps_regular_group'] })
  expect(regular?.split('\n\n')).toEqual([
    '## **Специальные условия на VPS и облачные БД**',
    '**Скидка 70%** на все созданные VPS и облачные БД до 31 декабря 2026.',
    'С 1 января 2027 года для всех VPS и облачных БД возобновится обычная тарификация по стандартным ценам.',
    '[Пополнить баланс](/pay)',
  ])
  expect(text({}, { groups: ['vps_or_db_limit_group'], vpsLimit: 0 })).toContain('(до 0 VPS)')

  for (const vpsLimit of [undefined, -1, 1.5])
    expect(text({}, { groups: ['vps_or_db_limit_group'], vpsLimit })).toBeUndefined()
  for (const registerDate of ['2026-11-03', '01.03.2025', '2025-13-01', ''])
    expect(text({ registerDate }, { groups: ['vps_regular_group'] })).toBeUndefined()
  expect(text({}, { groups: 'vps_regular_group' })).toBeUndefined()
  vi.setSystemTime('2027-01-01T00:00+03:00')
  expect(text({}, { groups: ['vps_regular_group'] })).toBeUndefined()
})

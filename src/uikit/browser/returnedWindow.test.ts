import { expect, test, vi } from 'vitest'
import { closeReturned, noteReturn } from './returnedWindow'

test('a window that is led back closes; one that is led elsewhere in the panel stays, also when it comes here later', () => {
  const close = vi.spyOn(window, 'close').mockReturnValue()
  const lead = (...pages: string[]) => {
    history.replaceState(null, '', '/order')
    noteReturn(window, true)
    close.mockClear()
    for (const page of pages) {
      history.replaceState(null, '', page)
      closeReturned()
    }
    return close.mock.calls.length
  }
  expect([lead('/order'), lead('/pay/success', '/order')]).toEqual([1, 0])
})

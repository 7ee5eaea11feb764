import { expect, test } from 'vitest'
import { RefusalError } from '@/core/errors/refusals'
import { fakeBackend } from '@/session/fakeBackend'
import { singleServiceOrder } from './serviceOrders'

test('while an order is in doubt, none of another size goes out', async () => {
  const { requests } = await fakeBackend({
    '/v1/cloud': (order?: object) => (order ? new Response('{}', { status: 504 }) : {}),
  })
  const order = (configuration_id: string) => {
    const send = singleServiceOrder(['NETWORK_DRIVE'], () => new RefusalError('_'))
    return send({ configuration_id, display_name: 'shop', region: 'ru1', project_id: '' })
  }
  await expect(order('small')).rejects.toThrow('мог быть принят')
  await expect(order('large')).rejects.toThrow('Прошлый запрос')
  expect(requests.filter(({ body }) => body)).toHaveLength(1)
})

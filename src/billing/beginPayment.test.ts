import { expect, test } from 'vitest'
import { toGatewayForm } from './beginPayment'

test.each([
  [{ url: 'https://bank.example/pay?shop=1', method: 'POST', data: { id: '5' } }, 'POST', '/pay?shop=1', { id: '5' }],
  [{ url: 'https://bank.example/pay?shop=1', method: 'GET', data: { id: '5' } }, 'GET', '/pay', { shop: '1', id: '5' }],
  [{ url: 'https://bank.example/pay/5' }, 'GET', '/pay/5', {}],
] as const)('%o keeps everything that the gateway needs', (place, method, path, fields) => {
  expect(toGatewayForm(place)).toEqual([`https://bank.example${path}`, method, fields])
})

import { defineService, post, type Refusal } from '@/service-definitions/defineService'

/** Sold by the demo provider alone. */
export class SampleServiceHttpClient extends defineService('zorun.sample.v1.SampleServiceHttpClient', {
  order: post<{ price: number }, { error?: Refusal<'INSUFFICIENT_FUNDS'> }>('/v1/sample/order'),
}) {}

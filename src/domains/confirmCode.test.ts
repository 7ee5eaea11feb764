import { expect, test } from 'vitest'
import { fakeBackend } from '@/session/fakeBackend'
import { LegacyDomainsClient } from '@/service-definitions/domains.legacy'
import { createServiceClient } from '@/core/transport/clients'
import { confirmOnce } from './confirmCode'

test.each([[true], [false]])(
  'a refusal after a lost reply asks whether the first code counted: %s',
  async (verified) => {
    const [confirm, check] = ['domains.hidden_person_verify_confirm', 'domains.hidden_person_verify_check']
    const { answers, count } = await fakeBackend({ [check]: { verified } })
    const client = createServiceClient(LegacyDomainsClient)
    const send = confirmOnce(
      (code) => client.hiddenPersonVerifyConfirm({ fqdn: 'shop.ru', code }),
      () => client.hiddenPersonVerifyCheck({ fqdn: 'shop.ru' }),
    )
    const refuse = () => Object.assign(answers, { [confirm]: { error_code: 16012 } })

    refuse()
    await expect(send('9999')).rejects.toMatchObject({ code: 16012 })
    answers[confirm] = () => {
      throw new TypeError('Failed to fetch')
    }
    await expect(send('1234')).rejects.toThrow()
    expect(count(check)).toBe(0)
    refuse()
    if (verified) await send('1234')
    else await expect(send('1234')).rejects.toMatchObject({ code: 16012 })
    expect(count(check)).toBe(1)
  },
)

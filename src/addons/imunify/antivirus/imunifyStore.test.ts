import { expect, test } from 'vitest'
import { fakeBackend } from '@/session/fakeBackend'
import { useImunifyStore } from './imunifyStore'

const site = (report_id: number, is_healed = false) => ({
  report_id,
  site_id: 1,
  malware: [{ malware_id: report_id, is_healed }],
})
const refused = { report_id: 5, result: [{ malware_id: 5, error: { error_code: 'FILE_NOT_FOUND' } }] }

test('after a healing the list is a new one, and what could not be treated is no success', async () => {
  const { answers } = await fakeBackend({
    '/v1/antivirus/infected-sites': { infected_site: [site(5), site(6)] },
    '/v1/antivirus/heal': { result: [refused] },
    '/v1/antivirus/revert': { result: [{ malware_id: 5, error: { message: 'The disk is full' } }] },
  })
  const store = useImunifyStore()
  await store.getInfectedSites()
  answers['/v1/antivirus/infected-sites'] = { infected_site: [site(5), site(6, true), site(7)] }
  expect(await store.healMalware([5, 6].map((id) => ({ report_id: id, malware_id: [id] })))).toBe(1)
  expect(store.infectedCount).toBe(2)
  expect(await store.revertMalware(5, [5])).toBe(1)
})

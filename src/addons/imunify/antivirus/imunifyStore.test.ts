import { expect, test } from 'vitest'
import { fakeBackend } from '@/session/fakeBackend'
import { useImunifyStore } from './imunifyStore'

const site = (report_id: number) => ({ report_id, site_id: 1, malware: [{ malware_id: report_id, is_healed: false }] })
const refused = { report_id: 5, result: [{ malware_id: 5, error: { error_code: 'FILE_NOT_FOUND' } }] }

test.each([
  { now: 'the same report', listed: [site(5)], notHealed: 1 },
  { now: 'a newer one', listed: [site(6)], notHealed: 1 },
  { now: 'the site no more', listed: [], notHealed: 0 },
])('what could not be treated is no success, where the antivirus lists $now', async ({ listed, notHealed }) => {
  const { answers } = await fakeBackend({
    '/v1/antivirus/infected-sites': { infected_site: [site(5)] },
    '/v1/antivirus/heal': { result: [refused] },
    '/v1/antivirus/revert': refused,
  })
  const store = useImunifyStore()
  await store.getInfectedSites()
  answers['/v1/antivirus/infected-sites'] = { infected_site: listed }
  expect(await store.healMalware([{ report_id: 5, malware_id: [5] }])).toBe(notHealed)
  expect(await store.revertMalware(5, [5])).toBe(1)
})

import { control, expect, holdReply, seeToast, signIn, test } from './provider'

test('the section loads its lists, outlives one that fails and keeps no passport', async ({ page, login }) => {
  await control(page.request, 'rule', { login, method: 'getMoveOrders', status: 400 })
  const administrators = await holdReply(page.request, login, 'loadPersonControls')
  await signIn(page, login, '/domains')
  await expect(page.getByRole('heading', { name: 'Управление доменами и поддоменами' })).toBeVisible()
  await expect(page.getByRole('complementary').getByText('ns1.zorun.example')).toBeVisible()

  await administrators.release()
  await seeToast(page, 'При отправке запроса')
  await expect(page.locator('[st=main-content-domains-page]').getByRole('status')).toHaveCount(0)

  const stored = () => page.context().storageState({ indexedDB: true }).then(JSON.stringify)
  await expect.poll(stored).toContain('get_zones')
  expect(await stored()).not.toContain('4012 345678')
})

test('servers are asked for only once the customer has one', async ({ page, loginOf }) => {
  const login = loginOf('free')
  const asked = async (method: string) => (await control(page.request, 'requests', { login, method })).length
  await signIn(page, login, '/domains')
  await expect.poll(() => asked('getMoveOrders')).toBeGreaterThan(0)
  expect(await asked('ManageServiceHttpClient.getList')).toBe(0)
  // The live connection may still be on its way.
  await expect(async () => {
    await control(page.request, 'event', { login, name: 'vps.create', payload: { vps_id: 'first' } })
    expect(await asked('ManageServiceHttpClient.getList')).toBeGreaterThan(0)
  }).toPass()
})

test('the administrators wait for no prices', async ({ page, login }) => {
  await holdReply(page.request, login, 'ZoneServiceHttpClient.findAll')
  await signIn(page, login, '/domains/administrator')
  await expect(page.getByText('Документ: 4012345678')).toBeVisible()
})

import { expect, test } from '@playwright/test'
import { control, signIn } from './provider'

test('a promised payment opens a blocked account, asked for once however often the button is pressed', async ({
  page,
  request,
}) => {
  const login = 'blocked61'
  await signIn(page, login, '/main')
  await expect(page.getByRole('link', { name: 'FTP' })).toBeHidden()
  await page.getByRole('button', { name: 'Обещанный платеж' }).click()

  const dialog = page.getByRole('dialog', { name: 'Обещанный платеж' })
  await expect(dialog).toContainText('В сумму платежа входит сумма задолженности')
  await dialog.getByRole('slider').press('ArrowLeft')
  await expect(dialog).toContainText(/1\s400\s₽ \(28\sдней хостинга\)/)
  await dialog.getByRole('button', { name: 'Воспользоваться' }).dblclick()

  await expect(page.getByRole('link', { name: 'FTP' })).toBeVisible()
  const asked = await control(request, 'requests', { login, method: 'request_promised_pay' })
  expect(asked.map(({ body }) => (body as { sum_pay: string }).sum_pay)).toEqual(['1400'])
})

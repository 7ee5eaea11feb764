import { expect, openKitPage, test } from './provider'

test('fields for phone numbers and addresses follow the typing', async ({ page, login }) => {
  await openKitPage(page, login)
  const section = page.getByRole('region', { name: 'Phone and address' })
  const field = section.getByLabel('Phone', { exact: true })
  const number = section.getByRole('status')
  await expect(field).toHaveAttribute('placeholder', '999 999 99 99')

  for (const keys of ['89211234567', '79211234567', '+79211234567', '+89211234567']) {
    await field.fill('')
    await field.pressSequentially(keys)
    await expect(number).toContainText('+7 9211234567')
  }
  await field.evaluate((input: HTMLInputElement) => input.setSelectionRange(5, 5))
  await page.keyboard.press('Backspace')
  await page.keyboard.press('5')
  await expect(number).toContainText('+7 9215234567')
  expect(await field.evaluate((input: HTMLInputElement) => input.selectionStart)).toBe(5)

  await field.fill('+375 29 123-45-67')
  await expect(field).toHaveValue('29 123 45 67')
  await expect(number).toHaveText('+375 291234567 by')
  await field.fill('')
  await field.pressSequentially('80291234567') // as it is dialled there
  await expect(number).toHaveText('+375 291234567 by')
  await field.fill('+0')
  await expect(number).toHaveText('by')
  await field.fill('8 (921) 000-00-01')
  await section.getByRole('button', { name: 'Fill in' }).click()
  await expect(field).toHaveValue('29 123 45 67')

  const address = section.getByLabel('IPv4 address')
  await address.pressSequentially('19216811')
  await expect(address).toHaveValue('192.168.11')
})

/** What a browser test finds on the screen and does there, whatever the section. */
import AxeBuilder from '@axe-core/playwright'
import type { Locator, Page } from '@playwright/test'
import { chooseInMenu } from './provider'

type Place = Page | Locator

export const button = (place: Place, name: string | RegExp) => place.getByRole('button', { name, exact: true })
export const field = (place: Place, name: string) => place.getByRole('textbox', { name, exact: true })
export const dialog = (page: Page) => page.getByRole('dialog')

export const press = (place: Place, name: string) => button(place, name).click()
export const pressInDialog = (page: Page, name: string) => press(dialog(page), name)

/** Chooses in the menu of the row with this name. */
export async function act(page: Page, name: string, action: string) {
  await press(page, `Действия: ${name}`)
  await chooseInMenu(page, action)
}

/** Answers the dialog that wants a cloud service's name and a tick. */
export async function confirmRemoval(page: Page, name: string) {
  await dialog(page).getByRole('textbox').fill(name)
  await dialog(page).getByRole('checkbox').check()
  await pressInDialog(page, 'Удалить')
}

const isMac = process.platform === 'darwin'
/** The keys that lead to the ends of a text field. */
export const lineStart = isMac ? 'Meta+ArrowLeft' : 'Home'
export const lineEnd = isMac ? 'Meta+ArrowRight' : 'End'

/** A look into another window. Tested pages have the focus all the time, so they are told what browsers tell. */
export const lookAway = (page: Page) =>
  page.evaluate(async () => {
    function tell(...names: string[]) {
      for (const name of names)
        document.activeElement!.dispatchEvent(new FocusEvent(name, { bubbles: /in|out/.test(name) }))
      dispatchEvent(new FocusEvent(names[0]))
    }
    tell('blur', 'focusout')
    await new Promise((done) => setTimeout(done))
    tell('focus', 'focusin')
  })

export const clipboard = (page: Page) => page.evaluate(() => navigator.clipboard.readText())

/** What keeps somebody from reading or operating the page or this part of it, and from which weight on. */
export async function barriersOn(page: Page, part = 'html', least: 'minor' | 'serious' = 'serious') {
  // A report on what is sound as well, made in a page of its own, would take twice the time.
  const axe = new AxeBuilder({ page })
    .include(part)
    .setLegacyMode()
    .options({ resultTypes: ['violations'] })
  const { violations } = await axe.analyze()
  return violations
    .filter(({ impact }) => least === 'minor' || impact === 'serious' || impact === 'critical')
    .flatMap(({ id, nodes }) => nodes.map((node) => `${id}: ${node.html.slice(0, 200)} ${node.failureSummary}`))
}

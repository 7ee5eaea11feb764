/** The demo provider's side of a browser test: its controls and the quick way in. */
import type { APIRequestContext, Page } from '@playwright/test'
import type { controls } from '../demo-provider/server/controls'

type Controls = typeof controls
type Order<Name extends keyof Controls> = Parameters<Controls[Name]>[0]
type Answer<Name extends keyof Controls> = Awaited<ReturnType<Controls[Name]>>

/** `control(request, 'rule', { login, method: 'createAccount', delay: 2000 })` */
export async function control<Name extends keyof Controls>(request: APIRequestContext, name: Name, order: Order<Name>) {
  const reply = await request.post(`/__demo/${name}`, { data: order })
  if (!reply.ok()) throw new Error(`${name}: ${await reply.text()}`)
  return (await reply.json()) as Answer<Name>
}

/** Opens a page as a customer who is signed in already. The sign-in page has tests of its own. */
export async function signIn(page: Page, login: string, path = '/') {
  const { token, sessionId } = await control(page.request, 'session', { login })
  const cookie = { domain: 'localhost', path: '/', sameSite: 'Lax' as const }
  await page.context().addCookies([
    { ...cookie, name: '--zorun--auth-token', value: token, secure: true },
    { ...cookie, name: 'ZorunCp', value: sessionId },
  ])
  await page.goto(path)
}

/** The page that shows every component of the kit. */
export async function openKitPage(page: Page, login: string) {
  await page.context().addCookies([{ name: 'demo-features', value: 'dev/kit', domain: 'localhost', path: '/' }])
  await signIn(page, login, '/main/kit')
  await page.getByRole('heading', { name: 'Kit', exact: true }).waitFor()
}

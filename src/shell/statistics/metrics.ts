/** Goals and clicks for the provider's statistics. Nothing here disturbs the panel: a missing or broken counter is ignored. */
import type { Directive } from 'vue'
import type { Router } from 'vue-router'
import { publicPath } from '@/core/links/addresses'
import { deleteCookie, readCookie, sharedDomain, writeCookie } from '@/core/storage/cookies'
import { useCustomerStore } from '@/session/customer'
import { settings } from '@/config'

type Values = Record<string, unknown>

/** What the counters' own scripts put on the page. */
declare global {
  interface Window {
    ym?: (counter: number, method: string, ...values: unknown[]) => void
    gtag?: (...values: unknown[]) => void
    dataLayer?: unknown[]
    VK?: {
      Retargeting: { Init(id: string): void; Hit(): void; Add(audience: number): void }
      Goal(name: string): void
    }
    _tmr?: Values[]
  }
}

/** Also inside another parameter: /login?next=%2Fsupport%3FprefilledTicket%3D… */
const privateParameter = /([?&#]|%3F|%26)(prefilledTicket|code|state)(=|%3D)/i
const privatePath = /domains(\/|%2F)esia(\/|%2F)/i
const waiting: (() => void)[] = []

/**
 * The one way to a counter. Their scripts read the address bar themselves, so while it holds a ticket's text, a sign-in
 * code or the token of an identity operation, everything waits for the next address.
 */
export function toCounter(send: () => void) {
  if (privateParameter.test(location.href) || privatePath.test(location.href)) return void waiting.push(send)
  try {
    send()
  } catch {
    // Blocked or broken counters are the visitor's good right.
  }
}

const campaignParameters = /^(utm_\w+|yclid|gclid|gbraid|wbraid|_openstat)$/

/** An address as outside counters may see it: tickets and sign-in codes travel in its other parameters. */
export function publicAddress(fullPath: string) {
  const url = new URL(fullPath, location.origin)
  for (const name of [...url.searchParams.keys()]) if (!campaignParameters.test(name)) url.searchParams.delete(name)
  return publicPath(url.pathname) + url.search
}

export const toMetrica = (method: string, ...values: unknown[]) =>
  toCounter(() => settings.metricaId && window.ym?.(Number(settings.metricaId), method, ...values))

export const GtagClient = {
  get: (name: string, callback: (value: unknown) => void) => tag('get', settings.googleTagId, name, callback),
  set: (values: Values) => tag('set', values),
  config: (values: Values) => tag('config', settings.googleTagId, values),
  consent: (mode: string, values: Values) => tag('consent', mode, values),
  event: (name: string, values: Values) => tag('event', name, values),
  js: (date = new Date()) => tag('js', date),
}
const tag = (...command: unknown[]) => toCounter(() => window.gtag?.(...command))

let metricaUser = ''
let tagUser = ''
const goalCookie = (name: string) => `metrics_goal_${name}`

export const MetricsCounters = {
  /** Marks shared with the provider's other sites. */
  getCookie: (name: string) => readCookie(goalCookie(name)),
  setCookie: (name: string, days: number) => writeCookie(goalCookie(name), '1', days, { domain: sharedDomain() }),
  removeCookie: (name: string) => deleteCookie(goalCookie(name), sharedDomain()),

  ymSetUserID(id: number | string) {
    if (metricaUser === String(id)) return
    metricaUser = String(id)
    toMetrica('setUserID', metricaUser)
  },
  gtagSetUserID(id: number | string) {
    if (tagUser === String(id)) return
    tagUser = String(id)
    GtagClient.set({ user_id: tagUser || undefined })
  },
  writeGoal: (goal: string) => toMetrica('reachGoal', goal),
  vkRetargetingAddAudience: (audience: number) => toCounter(() => window.VK?.Retargeting.Add(audience)),
  vkGoal: (goal: string) => toCounter(() => window.VK?.Goal(goal)),
  writePageLoadDurationGoal: (goal: string, startedAt: number) =>
    toMetrica('reachGoal', goal, { duration: (Date.now() - startedAt) / 1000 }),
}

function send(goal: string, values: Values) {
  toMetrica('reachGoal', goal, values)
  GtagClient.event(goal, values)
  toCounter(() => window._tmr?.push({ type: 'reachGoal', id: settings.topRatingId, goal }))
}

/** Sends a goal to every counter, with the page's path as `page`. With `isUnique` it counts once a year for each customer. */
async function reachGoal(goal: string, { isUnique, ...values }: Values = {}) {
  const all = {
    isMobile: innerWidth < 640,
    isPwa: matchMedia('(display-mode: standalone)').matches,
    page: publicPath(),
    ...values,
  }
  if (isUnique) {
    const mark = `${goal}_${useCustomerStore().customer.getId()}`
    if (await readCookie(mark)) return
    void writeCookie(mark, 'true', 365)
  }
  send(goal, all)
}

function parse(json: string | null): unknown {
  try {
    return JSON.parse(json ?? '')
  } catch {
    return undefined
  }
}

/** Names the list that was pressed last. It opens at once, and its cover gets the click. */
let listMark: Element | null = null

function notePress({ target }: MouseEvent) {
  const pressed = target instanceof Element ? target : null
  const list = pressed?.closest('.v-select')
  listMark = list ? (list.querySelector('input[st]') ?? pressed!.closest('[st]')) : null
}

function reportClick({ button, target }: MouseEvent) {
  if (button !== 0 || !(target instanceof Element)) return
  const marked = target.contains(listMark) ? listMark : target.closest('[st]')
  const goal = marked && marked.getAttribute('st')
  if (!goal) return
  // The browser itself then clicks the field of a label: that one counts.
  const field = target.closest('label')?.control
  if (field && field !== target && field.closest('[st]') === marked) return
  GoalTracker.reachGoal(goal, (parse(marked.getAttribute('data-st-payload')) ?? {}) as Values)
  const more = parse(marked.getAttribute('data-st-additional-goals'))
  if (!Array.isArray(more)) return
  for (const { globalGoal, ...values } of more as Values[])
    if (globalGoal && values.subGoal) GoalTracker.reachGoal(String(globalGoal), values)
}

export const GoalTracker = {
  reachGoal: (goal: string, values?: Values) => void reachGoal(goal, values).catch(() => {}),
}

/** Clicks on marked elements become goals; without a counter there is nobody to tell. */
export function startMetrics(router: Router) {
  const { metricaId, googleTagId, vkPixelId, topRatingId } = settings
  if (!metricaId && !googleTagId && !vkPixelId && !topRatingId) return
  // Before the element's own handler, which may leave the page, change the mark or stop the click.
  document.addEventListener('click', reportClick, { capture: true })
  document.addEventListener('mousedown', notePress, { capture: true })
  router.afterEach(() => waiting.splice(0).forEach(toCounter))
  void import('./counters').then(({ startCounters }) => startCounters(router))
}

/** `'button-x'`, or with values: `['switch-x', { enabled }]`, or with further goals as a third item. `page` comes by itself. */
export type Mark = string | [id: string, values?: Values, goals?: ({ globalGoal: string; subGoal: string } & Values)[]]

/** The same as attributes, for an element that no template of the caller's holds. */
export function markAttributes(value?: Mark) {
  const [id, values, goals] = [value].flat() as Exclude<Mark, string>
  const json = (content?: object) => content && JSON.stringify(content)
  return { st: id, 'data-st-payload': json(values), 'data-st-additional-goals': json(goals) }
}

function mark(element: Element, { value, oldValue }: { value?: Mark; oldValue?: Mark | null }) {
  if (JSON.stringify(value) === JSON.stringify(oldValue)) return
  for (const [name, content] of Object.entries(markAttributes(value)))
    if (content === undefined) element.removeAttribute(name)
    else element.setAttribute(name, content)
}

/** `v-metrics` names an element for the click statistics. A name that never changes can stand in the attribute `st`. */
export const vMetrics: Directive<Element, Mark | undefined> = { created: mark, updated: mark }

declare module 'vue' {
  interface GlobalDirectives {
    vMetrics: typeof vMetrics
  }
}

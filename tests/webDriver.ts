/**
 * Drives the browsers that Playwright can't: Safari's engine, which is WebKitGTK on Linux, and Firefox as Debian ships it.
 * Both know the same commands; one hears them over HTTP, the other over a socket of its own.
 */
import { spawn } from 'node:child_process'
import { once } from 'node:events'
import { mkdtemp, rm, writeFile } from 'node:fs/promises'
import { connect } from 'node:net'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import type { Readable } from 'node:stream'
import { freePort } from '../scripts/freePort.mjs'
import { findProgram } from '../scripts/programs.mjs'

type Send = (command: string, values?: Record<string, unknown>) => Promise<unknown>

/** What has been started for one browser, to be undone in reverse. */
type Cleanup = (() => unknown)[]

interface Engine {
  /** Without these programs it can't be driven. */
  programs: string[]
  start(cleanup: Cleanup): Promise<Send>
}

function run(cleanup: Cleanup, program: string, args: string[], env: Record<string, string> = {}) {
  const child = spawn(program, args, { stdio: ['ignore', 'ignore', 'ignore', 'pipe'], env: { ...process.env, ...env } })
  const ended = once(child, 'exit')
  const kill = () => child.kill('SIGKILL')
  process.once('exit', kill) // an interrupted run cleans up nothing else
  void ended.then(() => process.off('exit', kill))
  cleanup.push(() => kill() && ended)
  return child
}

/** A program that has just been started doesn't answer yet. */
async function whenUp<Result>(attempt: () => Promise<Result>) {
  for (const deadline = Date.now() + 30_000; ; await new Promise((resolve) => setTimeout(resolve, 100)))
    try {
      return await attempt()
    } catch (error) {
      if (Date.now() > deadline) throw error
    }
}

const httpCommands: Record<string, string> = {
  NewSession: 'POST ',
  Navigate: 'POST /url',
  Back: 'POST /back',
  Refresh: 'POST /refresh',
  ExecuteScript: 'POST /execute/sync',
  ElementClick: 'POST /element/{id}/click',
  ElementSendKeys: 'POST /element/{id}/value',
  GetWindowHandle: 'GET /window',
  NewWindow: 'POST /window/new',
  CloseWindow: 'DELETE /window',
  SwitchToWindow: 'POST /window',
  SetWindowRect: 'POST /window/rect',
  TakeScreenshot: 'GET /screenshot',
}

function overHttp(port: number): Send {
  let session = ''
  return async (command, values = {}) => {
    const [method, path] = httpCommands[command]!.replace('{id}', String(values.id)).split(' ')
    const reply = await fetch(`http://127.0.0.1:${port}/session${session}${path}`, {
      method,
      body: method === 'POST' ? JSON.stringify(values) : undefined,
      signal: AbortSignal.timeout(30_000), // a page that hangs answers nothing
    })
    const { value } = (await reply.json()) as { value: { sessionId?: string; message?: string } | null }
    if (!reply.ok) throw new Error(`${command}: ${value?.message}`)
    if (command === 'NewSession') session = `/${value!.sessionId}`
    return value
  }
}

/** Messages are JSON behind their length: [0, number, command, values] there, [1, number, error, result] back. */
async function overSocket(port: number, cleanup: Cleanup): Promise<Send> {
  const socket = connect(port, '127.0.0.1')
  await once(socket, 'connect')
  cleanup.push(() => socket.destroy())
  const waiting = new Map<number, (error: { message: string } | null, result: unknown) => void>()
  let received = Buffer.alloc(0)
  socket.on('data', (chunk) => {
    received = Buffer.concat([received, chunk])
    for (;;) {
      const start = received.indexOf(':') + 1
      const end = start + Number(received.subarray(0, start - 1))
      if (!start || received.length < end) return
      const message = JSON.parse(received.subarray(start, end).toString())
      received = received.subarray(end)
      if (Array.isArray(message)) waiting.get(message[1])!(message[2], message[3]) // the first message is a greeting
    }
  })
  let last = 0
  return (command, values = {}) =>
    new Promise((resolve, reject) => {
      const message = JSON.stringify([0, ++last, `WebDriver:${command}`, values])
      waiting.set(last, (error, result) =>
        error ? reject(new Error(`${command}: ${error.message}`)) : resolve(unwrap(result)),
      )
      socket.write(`${Buffer.byteLength(message)}:${message}`)
    })
}
const unwrap = (result: unknown) => (result && typeof result === 'object' && 'value' in result ? result.value : result)

export const engines: Record<string, Engine> = {
  WebKit: {
    programs: ['WebKitWebDriver', 'Xvfb'],
    async start(cleanup) {
      const screen = run(cleanup, 'Xvfb', ['-displayfd', '3', '-screen', '0', '1400x1200x24', '-nolisten', 'tcp'])
      const [display] = (await once(screen.stdio[3] as Readable, 'data')) as [Buffer]
      const port = await freePort()
      run(cleanup, 'WebKitWebDriver', [`--port=${port}`], {
        DISPLAY: `:${String(display).trim()}`,
        LIBGL_ALWAYS_SOFTWARE: '1',
        WEBKIT_DISABLE_COMPOSITING_MODE: '1',
      })
      const send = overHttp(port)
      await whenUp(() => send('NewSession', { capabilities: {} }))
      return send
    },
  },
  Firefox: {
    programs: ['firefox-esr'],
    async start(cleanup) {
      const profile = await mkdtemp(join(tmpdir(), 'firefox-'))
      cleanup.push(() => rm(profile, { recursive: true, force: true, maxRetries: 5 }))
      const port = await freePort()
      await writeFile(join(profile, 'user.js'), `user_pref('marionette.port', ${port});`)
      run(cleanup, 'firefox-esr', ['--headless', '--marionette', '--no-remote', '--profile', profile])
      const send = await whenUp(() => overSocket(port, cleanup))
      await send('NewSession')
      return send
    },
  },
}

export const missingPrograms = ({ programs }: Engine) => programs.filter((program) => !findProgram(program))

const elementKey = 'element-6066-11e4-a52e-4f735466cecf'

export class Browser {
  readonly #cleanup: Cleanup = []
  #send!: Send

  constructor(readonly origin: string) {}

  async start(engine: Engine) {
    this.#send = await engine.start(this.#cleanup)
    await this.#send('SetWindowRect', { x: 0, y: 0, width: 1300, height: 1100 })
  }
  async close() {
    for (const undo of this.#cleanup.reverse()) await Promise.resolve(undo()).catch(() => {})
  }

  open = (address: string) => this.#send('Navigate', { url: new URL(address, this.origin).href })
  back = () => this.#send('Back')
  reload = () => this.#send('Refresh')
  /** Works in a second tab, closes it and returns to the first. */
  async inAnotherTab(work: () => Promise<unknown>) {
    const first = await this.#send('GetWindowHandle')
    const second = (await this.#send('NewWindow', { type: 'tab' })) as { handle: string }
    await this.#send('SwitchToWindow', { handle: second.handle })
    await work()
    await this.#send('CloseWindow')
    await this.#send('SwitchToWindow', { handle: first })
  }
  screenshot = async () => Buffer.from((await this.#send('TakeScreenshot')) as string, 'base64')

  /** Runs in the page, which knows nothing of what surrounds the function here. */
  evaluate<Values extends unknown[], Result>(script: (...values: Values) => Result, ...values: Values) {
    const order = { script: `return (${script})(...arguments)`, args: values }
    return this.#send('ExecuteScript', order) as Promise<Awaited<Result>>
  }

  /** The innermost visible element with this name. */
  async #find(kind: string, name: string) {
    const find = (kind: string, name: string) =>
      [...document.querySelectorAll<HTMLInputElement>(kind)].findLast(
        (element) =>
          (element.ariaLabel ?? element.labels?.[0]?.textContent ?? element.textContent)!.trim() === name &&
          element.checkVisibility(),
      )
    const found = await this.evaluate(find, kind, name)
    if (!found) throw new Error(`Nothing is called "${name}"`)
    return (found as unknown as Record<string, string>)[elementKey]
  }
  press = async (name: string) => this.#send('ElementClick', { id: await this.#find('body *', name) })
  fill = async (name: string, text: string) =>
    this.#send('ElementSendKeys', { id: await this.#find('input', name), text })
}

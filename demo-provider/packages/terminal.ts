/** The pages inside the panel's terminal window. They speak the messages of the real ones; the shell is a toy. */
import { hosting } from '../account/hosting'
import { implementPath } from '../server/implement'

/**
 * Builds a whole HTML document around a toy command line. Prompt and directory names enter the
 * inner script through JSON.stringify, so quotes in them stay inside the literal. The given script
 * is pasted last: it has to define end, which run calls for exit and restart, and it may assign
 * hear, already declared above it, to receive each message from the parent after the built-in
 * handling. Messages from another window than the parent are dropped. The newline in print is
 * escaped twice because the outer template literal uses up one backslash.
 */
const page = (title: string, prompt: string, directories: string[], script: string) => `<!doctype html>
<meta charset="utf-8"><title>${title}</title>
<style>
  body { margin: 0; padding: 12px; background: #1b1b22; color: #e4e4e7; font: 14px/1.5 monospace; min-height: 100vh; box-sizing: border-box }
  form { display: flex; gap: 8px } input { flex: 1; min-width: 0; background: none; border: 0; outline: 0; color: inherit; font: inherit }
  pre { margin: 0; white-space: pre-wrap }
</style>
<pre id="out"></pre>
<form><label for="line">${prompt}</label><input id="line" autocomplete="off" spellcheck="false"></form>
<script>
  const [out, form, line] = [document.getElementById('out'), document.forms[0], document.getElementById('line')]
  const print = (text) => { out.textContent += text + '\\n'; scrollTo(0, document.body.scrollHeight) }
  const say = (message) => parent.postMessage(message, '*')
  const commands = { help: 'pwd ls date exit restart', pwd: '~', ls: ${JSON.stringify(directories.join('  '))} }
  function run(text) {
    print(${JSON.stringify(prompt)} + ' ' + text)
    if (text === 'date') print(new Date().toString())
    else if (text === 'exit') end('exit')
    else if (text === 'restart') end('status_restart')
    else if (text) print(commands[text] ?? text + ': command not found')
  }
  form.onsubmit = (event) => { event.preventDefault(); run(line.value.trim()); line.value = '' }
  let isCtrl = false
  const keys = { Enter: () => form.requestSubmit(), Escape: () => { line.value = '' }, Tab: () => { line.value += '  ' } }
  onmessage = ({ source, data }) => {
    if (source !== parent) return
    if (data.type === 'FOCUS') line.focus()
    if (data.type === 'SIMULATE_INPUT') {
      if (data.command === 'toggle-ctrl') isCtrl = data.value
      else keys[data.value] ? keys[data.value]() : print('^[' + data.value)
    }
    hear?.(data)
  }
  line.onkeydown = ({ key }) => { if (isCtrl && key === 'c') print('^C') }
  let hear
  ${script}
</script>`

/**
 * The two pages differ in their protocol. The first wraps its texts in an object with a message
 * field and reports ready once loaded. The second posts bare strings: it says INIT, waits for an
 * INIT that carries a name, answers CONNECT and waits for CONNECT. Its end says INIT again, so
 * both exit and restart begin that exchange anew.
 */
export default [
  ...implementPath('GET', '/init/{token}', (_, world) =>
    page(
      'Терминал',
      `${world.login}@web3:~$`,
      hosting(world).sites.map(({ name }) => name),
      `const end = (message) => say({ message }); say({ message: 'ready' }); print('Zorun demo shell. Type "help".')`,
    ),
  ),
  ...implementPath('GET', '/term/vnc_lite.html', () =>
    page(
      'Консоль сервера',
      'root:~#',
      ['snap', 'www'],
      `const end = () => say('INIT')
      hear = ({ type, name }) => {
        if (type === 'INIT') { print('Connecting to ' + name + ' ...'); say('CONNECT') }
        if (type === 'CONNECT') print('Connected. Type "help".')
      }
      say('INIT')`,
    ),
  ),
]

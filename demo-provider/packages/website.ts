/** The public web site: a page for every piece of marketplace software. */
import { implementOpenPath } from '../server/implement'

const page = (name: string, language: unknown) => ({
  title: name,
  content:
    language === 'en'
      ? `<h2>First steps</h2><p>${name} is ready as soon as the server has started. Its password is in the file:</p>`
      : `<h2>Первые шаги</h2><p>${name} готов к работе сразу после запуска сервера. Пароль лежит в файле:</p>`,
})
const code =
  '<div class="wp-block-zorun-code"><pre data-options=\'{"mode":"shell"}\'><code>cat /root/.credentials</code></pre></div>'

export default implementOpenPath('GET', '/website/pages/browser', ({ path, language }, _, call) => {
  const name = /^\/cloud\/marketplace\/([\w-]+)$/.exec(String(path))?.[1]
  if (!name) return call.fail(404)
  const { title, content } = page(name, language)
  return { page: { title, content: `<div class="page-content">${content}${code}</div>` } }
})

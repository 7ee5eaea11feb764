/** The public web site: a page for the marketplace's software. WordPress has every kind of block, Debian no page. */
import { escapeHtml } from '@/core/text/html'
import { marketplace } from '../cloud/software'
import { implementOpenPath } from '../server/implement'

/**
 * The text is escaped, so code may hold angle brackets and quotes. The mode goes into the
 * attribute as it is, so it has to be a plain word.
 */
const code = (mode: string, text: string) =>
  `<div class="wp-block-zorun-code"><pre data-options='{"mode":"${mode}"}'><code>${escapeHtml(text)}</code></pre></div>`
/**
 * The second route below answers these paths with a drawn picture.
 */
const picture = (number: number) => `/files/documentation/${number}`
const pictures = (...numbers: number[]) =>
  `<div class="image-block">${numbers.map((number) => `<img src="${picture(number)}" alt="#${number}">`).join('')}</div>`
/**
 * Title and body are inserted as ready markup, so a body can be another block, such as one made by
 * code. The mark is an extra class.
 */
const collapse = (title: string, body: string, mark = '') =>
  `<div class="collapse-block ${mark}"><div class="collapse-block__trigger">${title}</div><div class="collapse-block__body-wrapper">${body}</div></div>`

/**
 * Builds the blocks in order as a list of markup, which the route joins. The caller passes say,
 * which picks one of two texts, so the language is decided in one place.
 */
function blocksOf(name: string, say: (russian: string, english: string) => string) {
  const first = [
    `<h2>${say('Первые шаги', 'First steps')}</h2>`,
    `<p>${name} ${say('работает сразу после запуска сервера. Пароль лежит в файле:', 'is ready as soon as the server has started. Its password is in the file:')}</p>`,
    code('shell', '$ ssh root@203.0.113.10\n$ cat /root/.credentials'),
    pictures(1),
  ]
  // The name compared here is the display name, as that is what the route passes in.
  if (name !== 'WordPress') return first
  return [
    ...first,
    `<ol><li>${say('Откройте <b>сайт</b>', 'Open the <b>site</b>')}</li><li>${say('Выберите тему', 'Choose a theme')}</li></ol>`,
    pictures(2, 3, 4),
    collapse(
      say('Как включить отладку?', 'How do I switch debugging on?'),
      code('php', "define('WP_DEBUG', true); // wp-config.php"),
    ),
    collapse(
      say('Как сменить адрес сайта?', "How do I change the site's address?"),
      `<pre class="wp-block-zorun-code" data-options='{"mode":"sql"}'><code>UPDATE wp_options SET option_value = 'https://example.com' WHERE option_name = 'home';</code></pre>`,
      '_open',
    ),
    `<div class="wp-block-zorun-video" data-setup='{"controls":true,"muted":true,"poster":"${picture(5)}"}'><video></video></div>`,
  ]
}

export default [
  ...implementOpenPath('GET', '/website/pages/browser', ({ path, language }, _, call) => {
    // The whole path has to match; a longer path or one with a trailing slash finds nothing.
    const software = marketplace.find(({ documentation_slug }) => path === `/cloud/marketplace/${documentation_slug}`)
    // Software without a display name is treated like an unknown path, as there would be no title
    // for the page.
    if (!software?.display_name || software.name === 'debian') return call.fail(404)
    // English is given just for 'en'; any other language, or none, gets Russian.
    const blocks = blocksOf(software.display_name, (russian, english) => (language === 'en' ? english : russian))
    return { page: { title: software.display_name, content: `<div class="page-content">${blocks.join('')}</div>` } }
  }),
  ...implementOpenPath('GET', '/files/documentation/{number}', ({ number }, _, call) => {
    // Steps of 55 keep neighbouring pictures apart in colour: number 2 gives 110, number 5 gives
    // 275. A number that can't be read gives NaN, which becomes 0, so just a number reaches the
    // markup.
    const hue = Number(number) * 55 || 0
    call.setHeader('content-type', 'image/svg+xml')
    return `<svg xmlns="http://www.w3.org/2000/svg" width="960" height="400" viewBox="0 0 96 40"><path fill="hsl(${hue} 40% 90%)" d="M0 0h96v40H0z"/><path fill="hsl(${hue} 40% 45%)" d="M0 0h96v5H0zM0 5h18v35H0z"/><path fill="#fff" d="M23 10h68v10H23zM23 24h32v11H23zM59 24h32v11H59z"/></svg>`
  }),
]

import { full as emoji } from 'markdown-it-emoji'
import { expect, test } from 'vitest'
import { createMarkdownRenderer } from './markdownRenderer'

const render = createMarkdownRenderer('quiet', {}, emoji)

test.each([
  [
    'a web address',
    'см. https://a.ru/x',
    '<p>см. <a href="https://a.ru/x" target="_blank" rel="noopener" class="quiet">https://a.ru/x</a></p>',
  ],
  [
    'a bare web address',
    'install.sh, imagick.so, сайт shop.ru, a@b.ru',
    '<p>install.sh, imagick.so, сайт <a href="http://shop.ru" target="_blank" rel="noopener" class="quiet">shop.ru</a>, <a href="mailto:a@b.ru" target="_blank" rel="noopener" class="quiet">a@b.ru</a></p>',
  ],
  ['a ticket', 'как в #ticket123, верно', '<p>как в <a href="/support/123" class="quiet">#ticket123</a>, верно</p>'],
  ['no ticket', 'a#ticket1 #ticket1b', '<p>a#ticket1 #ticket1b</p>'],
  [
    'a ticket in a link',
    '[#ticket7](https://a.ru)',
    '<p><a href="https://a.ru" target="_blank" rel="noopener" class="quiet">#ticket7</a></p>',
  ],
  [
    'a picture',
    '![вид](/a.png)',
    '<p><a href="/a.png" target="_blank" rel="noopener" class="quiet"><img src="/a.png" alt="вид"></a></p>',
  ],
  ['a drawing', '![вид](/a.svg)', '<p><a href="/a.svg" target="_blank" rel="noopener" class="quiet">/a.svg</a></p>'],
  [
    'a table',
    '|a|b|\n|-|-|\n|1|2|',
    expect.stringMatching(
      /^<div class="markdown-table-wrapper" tabindex="0"><table class="markdown-table">[^]*<\/table><\/div>$/,
    ),
  ],
  ['emoji and smileys', ':tada: :)', '<p>🎉 :)</p>'],
  ['addresses', '2001:db8:a::1, 52:54:00:ab:cd:ef, SSL:ok:', '<p>2001:db8:a::1, 52:54:00:ab:cd:ef, SSL🆗</p>'],
  ['backslashes and dashes', 'C:\\*x* -- y', '<p>C:\\<em>x</em> – y</p>'],
  ['an encoded name', 'key._domainkey.xn--e1afmkfd.xn--p1ai', '<p>key._domainkey.xn--e1afmkfd.xn--p1ai</p>'],
  [
    'markup from outside',
    '<img src=x onerror=alert(1)> [a](javascript:alert(1))',
    '<p>&lt;img src=x onerror=alert(1)&gt; [a](javascript:alert(1))</p>',
  ],
])('%s', (_, text, markup) => expect(render(text).trim()).toEqual(markup))

test.each([
  ['![вид](https://a.ru/p.png?q=1)', 'https://a.ru/p.png?q=1'],
  ['![вид][1]\n\n[1]: https://a.ru/p.png?q=1', 'https://a.ru/p.png?q=1'],
  ['[![вид](https://a.ru/p.png?q=1)](https://b.ru)', 'https://b.ru'],
])('without pictures, %j is one link', (text, target) =>
  expect(createMarkdownRenderer(undefined, { noPictures: true })(text).trim()).toBe(
    `<p><a href="${target}" target="_blank" rel="noopener">https://a.ru/p.png?q=1</a></p>`,
  ),
)

const command = 'cd ../logs && grep "\\.php$"\n--count (c)'
test.each([
  [{ exact: true }, 'cd ../logs &amp;&amp; grep &quot;\\.php$&quot;\n--count (c)'],
  [{ exact: true, breaks: true }, 'cd ../logs &amp;&amp; grep &quot;.php$&quot;<br>\n--count (c)'],
])('a command in a text: %o', (options, markup) =>
  expect(createMarkdownRenderer(undefined, options)(command).trim()).toBe(`<p>${markup}</p>`),
)

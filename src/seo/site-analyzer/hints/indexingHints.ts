import { toAsciiDomain } from '@/core/text/domainNames'
import { code, hint, html, list, toolButton, type HintContext } from './hintItems'

/** Robots read no Cyrillic in robots.txt. */
const sitemapLine = (domain: string) => `Sitemap: https://${toAsciiDomain(domain)}/sitemap.xml`

/** Whether search engines find the pages and take them into their index. */
export const indexingHints = ({ url, domain, sitemapUrl, rankTrackerUrl }: HintContext) => ({
  ROBOTS_TXT: hint(
    html(
      'Файл <b>robots.txt</b> говорит поисковым роботам, какие разделы обходить. Без него в поиск попадают служебные страницы, а ошибка в нем может закрыть весь сайт.',
    ),
    html(
      'Положите файл в корень сайта и убедитесь, что в нем нет строки <code><b>Disallow: /</b></code> для всех роботов.',
    ),
    code(`User-agent: *\nDisallow: /admin/\n${sitemapLine(domain)}`, 'ini'),
  ),
  UNIFIED_ROBOTS_TXT: hint(
    html(
      'Разные правила для разных роботов легко расходятся: страница открыта для одного поисковика и закрыта для другого.',
    ),
    html(
      'Соберите общие правила в блоке <b>User-agent: *</b>, а отдельные блоки оставьте только для намеренных исключений.',
    ),
  ),
  META_ROBOTS: hint(
    html(
      'Значение <b>noindex</b> в метатеге robots или в заголовке X-Robots-Tag убирает страницу из поиска. Если она должна там быть, удалите запрет.',
    ),
    code('<meta name="robots" content="index, follow">'),
  ),
  SITEMAP: hint(
    html(
      'Карта сайта помогает поисковикам быстрее находить новые страницы. Создайте файл <b>sitemap.xml</b>, положите его в корень сайта и укажите в robots.txt.',
    ),
    code(sitemapLine(domain), 'ini'),
    toolButton('Создать карту сайта', sitemapUrl, domain),
  ),
  SITEMAP_UPDATE_DATE: hint(
    html(
      'По устаревшей карте сайта роботы не узнают о новых и измененных страницах. Обновляйте ее после публикаций и указывайте дату изменения в <b>lastmod</b>.',
    ),
    toolButton('Обновить карту сайта', sitemapUrl, domain),
  ),
  IMPORTANT_PAGES_IN_SITEMAP: hint(
    html(
      'Страницы, которых нет в карте сайта, попадают в поиск позже. Добавьте в <b>sitemap.xml</b> главную, разделы каталога, товары, услуги и контакты.',
    ),
  ),
  SITEMAP_BLOCKED_PAGES: hint(
    html(
      'В карте сайта есть страницы, закрытые от индексации. Уберите их из <b>sitemap.xml</b> или снимите запрет в robots.txt и метатеге robots.',
    ),
  ),
  CANONICAL: hint(
    html(
      'Если страница открывается по нескольким адресам, поисковик выберет основной сам. Укажите его явно: одним тегом <b>canonical</b> с полным адресом.',
    ),
    code(`<link rel="canonical" href="${url}">`),
  ),
  SLASH_IN_CANONICAL: hint(
    html(
      'Адреса <b>/catalog</b> и <b>/catalog/</b> для поисковика разные. Выберите один вариант, укажите его в canonical, а со второго настройте редирект 301.',
    ),
  ),
  HTTP_STATUSES: hint(
    html('Страницы, которые отвечают ошибкой, выпадают из поиска. Проверьте коды ответа:'),
    list(
      'рабочая страница отвечает кодом <b>200</b>;',
      'перенесенная — <b>301</b>, удаленная — <b>404</b> или <b>410</b>;',
      'причину кодов <b>5xx</b> ищите в журнале ошибок сайта.',
    ),
  ),
  REDIRECTS_CHAINS: hint(
    html(
      'Каждое перенаправление замедляет загрузку, а длинную цепочку робот может бросить. Ведите со старого адреса сразу на конечный <b>одним редиректом 301</b> и обновите ссылки на сайте.',
    ),
  ),
  URL_DUPLICATES: hint(
    html(
      'Одна и та же страница открывается по разным адресам: с www и без, по HTTP и HTTPS, с index.php на конце. Оставьте один адрес, а с остальных настройте <b>редирект 301</b>.',
    ),
  ),
  URL_LENGTH: hint(
    html(
      'Длинный адрес обрезается в выдаче, им неудобно делиться. Оставьте в нем <b>3–5 слов</b> по теме страницы, уберите лишние уровни и параметры, а со старого адреса настройте редирект 301.',
    ),
    code(`https://${domain}/catalog/green-tea/`),
  ),
  SYMBOLS_IN_URL: hint(
    html(
      'Пробелы и специальные символы превращаются в адресе в нечитаемые коды. Используйте <b>строчные латинские буквы, цифры и дефисы</b>, а со старых адресов настройте редирект 301.',
    ),
  ),
  LAST_MODIFIED_HEADERS: hint(
    html(
      'По заголовку <b>Last-Modified</b> робот понимает, изменилась ли страница, и быстрее обходит сайт. Отдавайте в нем настоящую дату изменения, а на запрос неизменившейся страницы отвечайте кодом 304.',
    ),
    code('Last-Modified: Wed, 05 Mar 2025 10:00:00 GMT', 'ini'),
  ),
  RANK_TRACKER_PROMOTING: hint(
    html(
      'Без наблюдения за позициями не видно, помогли ли исправления. Выберите <b>ключевые запросы</b> и регулярно проверяйте, на каком месте сайт в поиске.',
    ),
    toolButton('Отслеживать позиции', rankTrackerUrl, domain),
  ),
})

import { code, hint, html, list, type HintContext } from './hintItems'

/** What the code of a page tells browsers and search engines about it. */
export const markupHints = ({ url }: HintContext) => ({
  STRUCTURED_DATA: hint(
    html(
      'Разметка <b>Schema.org</b> объясняет поисковику, чему посвящена страница. Добавьте ее в формате JSON-LD и проверьте валидатором микроразметки.',
    ),
    code(
      '<script type="application/ld+json">\n{\n  "@context": "https://schema.org",\n  "@type": "Organization",\n  "name": "Example"\n}\n</script>',
    ),
  ),
  EXTENDED_SCHEMA_MARKUP: hint(
    html(
      'С подробной разметкой в выдаче появляются цена, рейтинг и наличие. Выберите тип по содержанию страницы и размечайте только то, что видно посетителю:',
    ),
    list(
      '<b>Product</b> и <b>Offer</b> — для товаров;',
      '<b>Article</b> — для статей;',
      '<b>LocalBusiness</b> — для адреса и часов работы.',
    ),
  ),
  BREADCRUMB_SCHEMA: hint(
    html(
      'Навигационная цепочка показывает место страницы на сайте и заменяет в выдаче длинный адрес. Добавьте ее над заголовком и разметьте типом <b>BreadcrumbList</b>.',
    ),
  ),
  OPEN_GRAPH_AND_TWITTER_CARDS: hint(
    html(
      'Теги <b>Open Graph</b> и <b>Twitter Cards</b> задают вид ссылки в соцсетях и мессенджерах. Укажите заголовок, описание и картинку размером 1200×630.',
    ),
    code(
      [
        `<meta property="og:url" content="${url}">`,
        '<meta property="og:title" content="…">',
        '<meta property="og:description" content="…">',
        '<meta property="og:image" content="…">',
        '<meta name="twitter:card" content="summary_large_image">',
      ].join('\n'),
    ),
  ),
  SEMANTIC_STRUCTURE: hint(
    html(
      'Смысловые теги помогают отличить основной текст от меню и подвала. Используйте <b>header, nav, main, article и footer</b> вместо безымянных div и не пропускайте уровни заголовков.',
    ),
  ),
  HTML_LANG_ATTRIBUTE: hint(
    html(
      'По атрибуту <b>lang</b> браузеры, переводчики и программы чтения с экрана определяют язык страницы. Укажите его в теге html.',
    ),
    code('<html lang="ru">'),
  ),
  PAGE_ENCODING: hint(
    html(
      'При неверной кодировке текст превращается в набор символов. Сохраняйте файлы в <b>UTF-8</b> и укажите ту же кодировку в начале head и в заголовке Content-Type.',
    ),
    code('<meta charset="utf-8">'),
  ),
  VIEWPORT: hint(
    html(
      'Страница должна помещаться в экран телефона без прокрутки вбок. Задайте <b>viewport</b> по ширине устройства, не запрещайте масштабирование и откажитесь от блоков фиксированной ширины.',
    ),
    code('img, video { max-width: 100%; height: auto; }', 'css'),
  ),
  MOBILE_FRIENDLY_META: hint(
    html(
      'Без метатега <b>viewport</b> телефон показывает уменьшенную версию страницы для компьютера. Добавьте его в head.',
    ),
    code('<meta name="viewport" content="width=device-width, initial-scale=1">'),
  ),
  TOUCH_ICONS: hint(
    html(
      'Значок сайта виден во вкладке, в выдаче и на экране телефона. Подключите <b>favicon</b> и иконку размером <b>180×180</b>.',
    ),
    code('<link rel="icon" href="/favicon.ico">\n<link rel="apple-touch-icon" href="/icon-180.png">'),
  ),
})

import { code, hint, html, list, type HintContext } from './hintItems'

/** Whether the site is safe for its visitors and open to them. */
export const securityHints = ({ domain }: HintContext) => ({
  HTTPS_AND_CERTIFICATE: hint(
    html('Без действующего сертификата браузер предупреждает посетителей об опасности. Чтобы это исправить:'),
    list(
      'выпустите <b>SSL-сертификат</b> для домена и его версии с www;',
      'включите автоматическое продление;',
      'настройте редирект с HTTP на HTTPS.',
    ),
  ),
  HSTS_AND_HTTPS: hint(
    html(
      'Заголовок <b>HSTS</b> предписывает браузеру открывать сайт только по HTTPS. Включайте его, когда весь сайт уже работает по HTTPS, и начните с небольшого срока: до его истечения браузер не откроет сайт по HTTP.',
    ),
    code('# .htaccess\nHeader always set Strict-Transport-Security "max-age=86400"', 'ini'),
  ),
  MIXED_CONTENT: hint(
    html(
      'Браузер блокирует файлы, которые защищенная страница загружает по HTTP. Замените <b>http://</b> на <b>https://</b> в адресах картинок, стилей и скриптов — в шаблонах и в базе данных.',
    ),
  ),
  SECURITY_HTTP_HEADERS: hint(
    html(
      'Эти заголовки мешают подменять содержимое и встраивать сайт в чужие страницы. Добавьте их в файл .htaccess, а политику <b>Content-Security-Policy</b> сначала проверьте в режиме Report-Only.',
    ),
    code(
      'Header set X-Content-Type-Options "nosniff"\nHeader set X-Frame-Options "SAMEORIGIN"\nHeader set Referrer-Policy "strict-origin-when-cross-origin"',
      'ini',
    ),
  ),
  FORMS_SECURITY: hint(
    html(
      'Данные из незащищенной формы можно перехватить или подделать. Отправляйте их <b>методом POST по HTTPS</b>, добавьте CSRF-токен и проверяйте значения на сервере.',
    ),
    code(`<form method="post" action="https://${domain}/order/">`),
  ),
  PRIVACY_POLICY: hint(
    html(
      'Если сайт собирает имена, телефоны или адреса, опубликуйте <b>политику обработки персональных данных</b>. Дайте на нее ссылку в подвале и у каждой формы и запрашивайте согласие посетителя.',
    ),
  ),
  BANNED_RKN_URL: hint(
    html(
      'Адреса из реестра Роскомнадзора недоступны посетителям из России. Узнайте основание блокировки на <b>eais.rkn.gov.ru</b>, устраните причину и подайте заявление об исключении из реестра. Ссылки на заблокированные ресурсы уберите.',
    ),
  ),
})

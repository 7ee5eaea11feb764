/** What customers and the support have written to each other. */
import type { Attachment, Post, StaffPosition, Ticket } from '@/service-definitions/helpdesk.v1'
import { nextId, worldState, type World } from '../server/world'

/**
 * The whole file is held in memory; type is a full content type and may carry a charset.
 */
interface KeptFile {
  name: string
  type: string
  content: Buffer
}
/** Uploads by the hash that the storage has given them. */
export const uploads = new Map<string, KeptFile>()

/**
 * Makes the list of posts certain, so code that reads a kept ticket needs no check for its
 * absence.
 */
export type KeptTicket = Ticket & { post: Post[] }
/**
 * One world's tickets and the contents of their attachments. The posts carry only an attachment's
 * id and name; the bytes are found in files under that id.
 */
interface Desk {
  tickets: KeptTicket[]
  /** By the id of the attachment. */
  files: Map<number, KeptFile>
}

/**
 * All spans are in milliseconds, to be subtracted from Date.now(); a day is 86,400,000.
 */
const minute = 60_000
const hour = 60 * minute
const day = 24 * hour
/** UTC without saying so. */
export const utcTime = (ago = 0) => new Date(Date.now() - ago).toISOString().slice(0, 19)

/**
 * support_info is optional in a post; Required takes the undefined away, so a member of staff is
 * always a full value.
 */
type Staff = Required<Post>['support_info']
const staff = (name: string, position: StaffPosition): Staff => ({ name, position })
export const anna = staff('Анна Белова', 'SUPPORT')
const ilya = staff('Илья Громов', 'ADMIN')
const pavel = staff('Павел Щукин', 'CODER')
const marina = staff('Марина Юдина', 'MANAGER')
const oleg = staff('Олег Жуков', 'BOOKER')
const yana = staff('Яна Ефимова', 'LEGAL')

/**
 * The index is added to minute 10, so the 40 lines of a sample run from 09:10 to 09:49. From index
 * 50 on, the minute would pass 59.
 */
const logLine = (index: number) => `2026/10/05 09:${10 + index}:00 [error] upstream timed out\n`
const sampleFile = (name: string): KeptFile => ({
  name,
  type: 'text/plain; charset=utf-8',
  content: Buffer.from(Array.from({ length: 40 }, (_, index) => logLine(index)).join('')),
})

/**
 * Stores the file and gives the reference to put into a post. The same id goes into both, and it
 * is the only way back from the post to the content.
 */
export function keepFile({ files }: Desk, file: KeptFile): Attachment {
  const id = nextId()
  files.set(id, file)
  return { id, name: file.name }
}

/**
 * A post as the drafts write it: ago is how many milliseconds before now it was written, and files
 * holds bare names. keepTicket turns both into the fields of a real post. A post without
 * support_info counts as the customer's.
 */
type Said = Partial<Omit<Post, 'attachment'>> & { ago: number; text: string; files?: string[] }
const asked = (ago: number, text: string, more: Partial<Said> = {}): Said => ({ ago, text, ...more })
const answered = (support_info: Staff, ago: number, text: string, more: Partial<Said> = {}): Said => ({
  ago,
  text,
  support_info,
  markdown: true,
  ...more,
})

/**
 * Only the subject and the posts are required; any other field given here replaces a default of
 * keepTicket. movedAgo says how long ago the ticket changed departments, in milliseconds before
 * now.
 */
type Draft = Partial<Omit<Ticket, 'post'>> & { subject: string; post: Said[]; movedAgo?: number }

/**
 * Posts stand from oldest to newest, since the first one dates the ticket. The ages are relative,
 * so the tickets look equally recent whenever a world is made. {earlier} stands for the id of the
 * desk's first ticket, which is filled in when the draft is kept.
 */
const current: Draft[] = [
  {
    subject: 'Не открывается сайт xn--80aswg.xn--p1ai',
    queue: 'admin_web',
    assignee_name: ilya.name,
    is_read: false,
    movedAgo: 90 * minute,
    post: [
      asked(
        5 * hour,
        'Здравствуйте!\nСайт https://сайт.рф отвечает ошибкой 502, началось около 9 утра.\n\nЖурнал приложил.',
        {
          files: ['error-2026-10-05.log', 'php.ini'],
        },
      ),
      answered(anna, 4.5 * hour, 'Здравствуйте! Вижу ошибку, передаю администраторам.'),
      answered(
        ilya,
        80 * minute,
        'Причина в исчерпанном числе процессов PHP. Сейчас:\n\n| Сайт | Процессы | Ответ |\n|---|---:|---|\n| `сайт.рф` | 12 из 12 | 502 |\n| `shop.example` | 2 из 12 | 200 |\n\nПерезапустил PHP и поднял предел до **24**. Похожий случай разбирали в #ticket{earlier}.',
      ),
      answered(
        ilya,
        20 * minute,
        'Проверил ещё раз: сайт отвечает. Что можно сделать, чтобы это не повторилось:\n\n1. обновить PHP до 8.4;\n2. включить кеширование страниц — [инструкция](https://zorun.example/ru/kb/how-to);\n3. посмотреть тяжёлые запросы:\n\n```sql\nSHOW FULL PROCESSLIST;\n```\n\nНапишите, если ошибка вернётся :slightly_smiling_face:',
        { files: ['php-fpm-status.txt'] },
      ),
    ],
  },
  {
    subject: 'Закрывающие документы за третий квартал',
    queue: 'finance',
    is_read: false,
    movedAgo: 26 * hour,
    post: [
      asked(27 * hour, 'Добрый день. Нужен акт за третий квартал с печатью.'),
      answered(oleg, 3 * hour, 'Добрый день! Акт готов, он лежит в разделе [Документы](/document).'),
    ],
  },
  {
    subject: 'Перенос сайтов с другого хостинга',
    queue: 'support_transfer_l2',
    post: [
      asked(2 * day, 'Прошу перенести три сайта, доступы во вложении.', { files: ['доступы.txt'] }),
      answered(anna, 1.9 * day, 'Приняли, перенос займёт до двух суток.'),
      asked(30 * minute, 'Спасибо! Подскажите, когда менять DNS?'),
    ],
  },
  {
    subject: 'Сложный перенос интернет-магазина',
    queue: 'support_transfer_l3',
    post: [asked(3 * hour, 'База весит 40 ГБ, нужен перенос без остановки продаж.')],
  },
  {
    subject: 'Автоматический перенос: blog.example',
    queue: 'support_auto-transfer',
    post: [answered(anna, 4 * day, 'Автоматический перенос сайта завершён.')],
  },
  {
    subject: 'Персональный менеджер',
    queue: 'manager',
    assignee_name: marina.name,
    movedAgo: 400 * day,
    post: [
      asked(401 * day, 'Можно ли закрепить за нами одного менеджера?'),
      answered(marina, 400 * day, 'Да, теперь это я. Пишите в этот тикет по любым вопросам.'),
    ],
  },
  {
    subject: 'Договор: изменение реквизитов',
    queue: 'legal',
    post: [asked(8 * hour, 'У нас сменился юридический адрес, что нужно прислать?')],
  },
  {
    subject: 'Скидка при оплате за год',
    queue: 'commerce',
    post: [asked(1.2 * day, 'Есть ли скидка, если сразу оплатить год?')],
  },
  {
    subject: 'Письма попадают в спам',
    status: 'FEEDBACK',
    is_read: false,
    post: [
      asked(3 * day, 'Письма клиентам попадают в спам.'),
      answered(pavel, 2.6 * day, 'Добавили запись DKIM. Проверьте, пожалуйста, и закройте тикет, если всё в порядке.'),
    ],
  },
  {
    subject: 'Как перенести домен к вам?',
    status: 'FEEDBACK',
    post: [
      asked(12 * day, 'Как перенести домен к вам?'),
      answered(anna, 11.9 * day, 'Нужен код авторизации от прежнего регистратора.', {
        reaction: { type: 'LIKE', chosen_category: ['quick_answer', 'task_solved'] },
      }),
      answered(yana, 11.5 * day, 'И копия паспорта владельца, если он менялся.', {
        reaction: { type: 'DISLIKE', chosen_category: ['long_answer'] },
      }),
    ],
  },
]

/** Long since answered. */
const earlier = [
  ['Смена версии PHP', 'Где сменить версию PHP?', 'В разделе [Сайты](/sites), в настройках сайта.'],
  ['Не приходит код подтверждения', 'СМС с кодом не приходит.', 'Оператор задерживал сообщения, сейчас всё работает.'],
  ['Резервная копия за прошлую неделю', 'Нужна копия базы за вторник.', 'Копия лежит в папке `backup`.'],
  ['Сертификат для поддомена', 'Как выпустить сертификат для поддомена?', 'Выпустили, он уже установлен.'],
  ['Увеличить место на диске', 'Заканчивается место.', 'Удалили старые журналы, освободилось 4 ГБ.'],
  [
    'Медленно открывается админка',
    'Админка открывается 10 секунд.',
    'Отключили плагин, который опрашивал чужой сервер.',
  ],
  ['Ошибка 403 после обновления', 'После обновления сайт отдаёт 403.', 'Исправили права на папку `public_html`.'],
  ['Доступ по SSH', 'Не могу войти по SSH.', 'Включите его в разделе [FTP](/ftp).'],
  ['Задание планировщика не запускается', 'Скрипт не запускается ночью.', 'В пути к скрипту была опечатка, поправили.'],
  ['Почта с другого сервера', 'Можно ли перенести старые письма?', 'Да, в настройках ящика есть импорт.'],
  ['Домен не продлился', 'Домен не продлился автоматически.', 'Не хватило средств; продлили вручную.'],
  ['Два сайта в одной папке', 'Можно ли привязать два домена к одному сайту?', 'Да, второй домен станет псевдонимом.'],
  ['Вирус на сайте', 'Браузер пишет, что сайт опасен.', 'Вылечили три файла, список во вложении.'],
  ['Вопрос по тарифу', 'Чем отличаются тарифы?', 'Числом сайтов и местом на диске.'],
]

/**
 * Each ticket is 9 days older than the one before: the first question was asked 20 days ago, the
 * last of the 14 was asked 137 days ago, and every answer came 2 hours after its question. Only
 * the answer that mentions an attachment gets a file. The empty defaults are there for the types,
 * as the rows are plain lists of strings.
 */
const older: Draft[] = earlier.map(([subject = '', question = '', answer = ''], index) => ({
  subject,
  status: 'FEEDBACK',
  post: [
    asked((20 + 9 * index) * day, question),
    answered(anna, (20 + 9 * index) * day - 2 * hour, answer, {
      files: answer.includes('во вложении') ? ['report'] : [],
    }),
  ],
}))

/**
 * Turns a draft into a ticket at the end of the desk. post and movedAgo are taken out of the draft
 * first, so that known holds just the fields that may be copied onto the ticket as they are.
 */
function keepTicket(desk: Desk, { login }: World, { post, movedAgo, ...known }: Draft) {
  // ago and files are taken out here, so they don't end up as fields of the post. What remains,
  // such as support_info, markdown or a reaction, is spread last. With first ticket id 17,
  // "#ticket{earlier}" becomes "#ticket17"; only the first placeholder in a text is replaced.
  const posts = post.map(({ ago, text, files = [], ...said }) => ({
    id: nextId(),
    text: text.replace('{earlier}', String(desk.tickets[0]?.id)),
    created_at: utcTime(ago),
    ...(!said.support_info && { customer_info: { name: login } }),
    // Posts without files come without the field.
    ...(files.length && { attachment: files.map((name) => keepFile(desk, sampleFile(name))) }),
    ...said,
  }))
  // The ticket is as old as its first post, so a draft needs at least one.
  const created_at = posts[0]!.created_at
  // The defaults come before the draft's own fields, so a draft with queue "finance" keeps it and
  // one without goes to "support". Without movedAgo, or with 0, the department's time equals the
  // creation time; the 502 ticket was created 5 hours ago but moved 90 minutes ago.
  desk.tickets.push({
    id: nextId(),
    status: 'OPEN',
    is_read: true,
    queue: 'support',
    assignee_name: '',
    created_at,
    department_updated_at: movedAgo ? utcTime(movedAgo) : created_at,
    post: posts,
    ...known,
  })
}

export const supportDesk = worldState<Desk>((world) => {
  const desk: Desk = { tickets: [], files: new Map() }
  // The older tickets go first: a current one refers to the desk's first ticket, which must have
  // its id by then. Worlds of another kind start with an empty desk.
  if (world.kind === 'demo') for (const draft of [...older, ...current]) keepTicket(desk, world, draft)
  return desk
})

/** A ticket that the provider opens in the customer's name. Gives its id. */
export function openTicket(world: World, subject: string, text: string) {
  const desk = supportDesk(world)
  // With no support_info the post bears the customer's login, and the defaults make the ticket
  // open, read and in the "support" queue.
  keepTicket(desk, world, { subject, post: [{ ago: 0, text }] })
  // keepTicket appends, so the last ticket is the one just made.
  return desk.tickets.at(-1)!.id
}

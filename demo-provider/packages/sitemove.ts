/*
 * Keeps the requests to move sites over from another host. A new request passes a fixed series of
 * checks, and the first one that fails decides the error code. An accepted task joins the world's
 * list as PROCESS and is closed by a job a minute later, so listing and lookup show the change
 * without further work.
 */
import { SitemoveServiceHttpClient, type Task } from '@/service-definitions/sitemove.v1'
import { customer } from '../account/customer'
import { hosting } from '../account/hosting'
import { supportDesk } from '../account/tickets'
import { day, moscowTime } from '../server/dates'
import { implement } from '../server/implement'
import { startJob } from '../server/jobs'
import { nextId, worldState } from '../server/world'

const tasks = worldState((world): Task[] => {
  if (world.kind !== 'demo') return []
  // Shared by two of the tasks below; the id is undefined when the support desk has no tickets.
  const ticket = { id: supportDesk(world).tickets[0]?.id }
  const task = (daysAgo: number, status: Task['status'], domain: string[], more?: Task) => ({
    id: String(nextId()),
    domain,
    status,
    created_at: `${day(-daysAgo)}T11:20:00+03:00`,
    ...more,
  })
  return [
    task(40, 'CLOSED', ['old-shop.example', 'old-blog.example'], { ticket }),
    task(21, 'CANCELED', ['forum.example']),
    task(2, 'PROCESS', ['portal.example'], { manual: true, ticket }),
    task(1, 'PROCESS', ['пекарня.рф']),
  ]
})

export default implement(SitemoveServiceHttpClient, {
  getTasks: (_, world) => ({ task: tasks(world) }),
  getTask: ({ task_id }, world, call) => ({ task: tasks(world).find(({ id }) => id === task_id) ?? call.fail(404) }),
  createTask({ domain, host }, world) {
    if (host === customer(world).accountHost) return { error: { code: 'OWN_FTP_ACCOUNT' } }
    if (host.endsWith('.zorun.example')) return { error: { code: 'ZORUN_FTP_ACCOUNT' } }
    if (/^(10|127|192\.168)\./.test(host))
      return { error: { code: 'CONNECTION_ERROR', connection_error: { field: ['host'] } } }

    // Only tasks in PROCESS hold their domains; once a task is CLOSED or CANCELED, the same domain
    // can be asked for again.
    const running = tasks(world).flatMap((task) => (task.status === 'PROCESS' ? task.domain : []))
    // The error names just the clashing domains, but one of them is enough to turn down the whole
    // request.
    const asked = domain.filter((name) => running.includes(name))
    if (asked.length) return { error: { code: 'DOMAIN_IN_PROCESS', domain_in_process: { domain: asked } } }
    const here = domain.filter((name) => hosting(world).domains.some(({ fqdn }) => fqdn === name))
    if (here.length) return { error: { code: 'DOMAIN_BUSY', domain_busy: { domain: here } } }

    const created_at = `${moscowTime().replace(' ', 'T')}+03:00`
    const task: Task = { id: String(nextId()), domain, status: 'PROCESS', created_at }
    tasks(world).push(task)
    // The callback changes the very object pushed into the list.
    startJob(world, 60_000, () => (task.status = 'CLOSED'))
    return { task }
  },
})

import { computed } from 'vue'
import { createOnce } from '@/core/changes/createOnce'
import { accept } from '@/core/errors/refusals'
import { toShownName } from '@/core/text/domainNames'
import { createServiceClient } from '@/core/transport/clients'
import { SitemoveServiceHttpClient, type Task } from '@/service-definitions/sitemove.v1'
import { defineTopicStore } from '@/session/topicStore'
import { CreateSitemoveTaskError } from './refusals'

export type SitemoveTaskForm = { domains: string[] } & Record<
  'host' | 'port' | 'login' | 'password' | 'hostingName' | 'hostingLogin' | 'hostingPassword' | 'comment',
  string
>

const toSitemoveTask = ({ id, domain = [], status, created_at = '', manual = false, ticket }: Task) => ({
  id: Number(id) || 0,
  domains: domain,
  status: status === 'CANCELED' ? 'canceled' : status === 'CLOSED' ? 'closed' : 'process',
  created_at,
  is_manual: manual,
  /** 0 without a ticket. */
  ticket_id: Number(ticket?.id) || 0,
})
export type SitemoveTask = ReturnType<typeof toSitemoveTask>

const domainsKey = (domains: string[]) => String(domains.map((name) => toShownName(name).toLowerCase()).sort())

/** The customer's requests to move sites here. */
export const useSitemoveStore = defineTopicStore('sitemove', (topic) => {
  const service = createServiceClient(SitemoveServiceHttpClient)
  const tasks = topic.resource<SitemoveTask[]>({
    empty: () => [],
    read: async (options) => ((await service.getTasks({}, options)).task ?? []).map(toSitemoveTask),
  })

  const sendTask = createOnce({
    order: () => 'site move',
    async create({ domains, hostingName, hostingLogin, hostingPassword, ...rest }: SitemoveTaskForm) {
      const request = service.createTask({
        ...rest,
        domain: domains,
        hosting_name: hostingName,
        hosting_login: hostingLogin,
        hosting_password: hostingPassword,
      })
      return toSitemoveTask(await accept(request, 'task', (error) => new CreateSitemoveTaskError(error)))
    },
    find: async ({ domains }) =>
      (await tasks.readNewest()).filter(
        (task) => task.status === 'process' && domainsKey(task.domains) === domainsKey(domains),
      ),
  })
  const createTask = (form: SitemoveTaskForm) =>
    tasks.change(() => sendTask(form), {
      show: (known, task) => [...known.filter(({ id }) => !id || id !== task.id), task],
    })

  return { tasks, taskList: computed(() => tasks.data), loadTaskList: () => tasks.load(), createTask }
})

import { useGlobalEvents } from '@/core/async/buses'
import { createEachOnce, isUnanswered, unlessDone } from '@/core/errors/lostReply'
import { accept } from '@/core/errors/refusals'
import { contains } from '@/core/listLanguage'
import { freshReadOptions, lookUpOptions } from '@/core/transport/requestPresets'
import type { Project } from '@/service-definitions/cloud.v1'
import { defineTopicStore } from '@/session/topicStore'
import { readWhole } from '../lists/readWhole'
import { usePinning } from '../sidebar/usePinning'
import { byRank, readEntries, readNeighbourRanks, saveRank, type Drop, type ListEntry } from './list/projectEntries'
import { onProjectChangeInOtherTab } from './otherTabs'
import { findProject, listProjects, projectClient } from './projectRequests'

type Names = Required<Pick<Project, 'name' | 'description'>>

export const useProjectsStore = defineTopicStore('cloud-projects', (topic) => {
  const list = topic.resource({
    empty: () => ({ items: [] as ListEntry[], totalCount: 0 }),
    read: readEntries,
    keepsDataBetweenKeys: true,
  })
  /** The list holds those that are shown. */
  const all = topic.resource({
    empty: (): Project[] => [],
    read: (options) => readWhole((page) => listProjects(page, options)),
  })
  const pinning = usePinning()
  const bus = useGlobalEvents()
  bus.on((...[name]) => void (name.startsWith('cloud.project.') && list.refresh()))
  onProjectChangeInOtherTab(list.refresh)

  /** Only the reply may have been lost: whoever shows the project looks again. */
  const lookAgain = (id: string) => (error: unknown) => {
    if (isUnanswered(error)) bus.emit('cloud.project.update', { id })
    throw error
  }

  const patched = (data: typeof list.data, id: string, fields: Partial<Project>) => ({
    ...data,
    items: data.items.map((entry) => (entry.id === id ? { ...entry, ...fields } : entry)),
  })

  const createOnce = createEachOnce<Names, Project>({
    async create(names) {
      return accept(topic.unlessLeft(projectClient().create(names)), 'project')
    },
    async findNamesakes({ name }) {
      const { items } = await listProjects({ filter: contains('name', name) }, freshReadOptions())
      return items.filter((project) => project.name === name)
    },
    // A project tells no time: without them an older one of that name would pass for the new one.
    known: () => (all.isLoaded && !all.isFetching ? all.data : undefined),
  })
  const create = (names: Names) => list.change(() => createOnce(names))

  async function findRenamed(id: string, { name, description }: Names) {
    const project = await findProject(id, freshReadOptions())
    return project?.name === name && (project.description ?? '') === description && project
  }

  async function rename(id: string, names: Names) {
    await list.change(
      () =>
        accept(projectClient().update({ project_id: id, ...names }), 'project')
          .catch(unlessDone(() => findRenamed(id, names)))
          .catch(lookAgain(id)),
      { show: (data, { name, description }) => patched(data, id, { name, description }) },
    )
    bus.emit('cloud.project.update', { id })
  }

  /** False when a change of its pin is under way already. */
  const setPinned = (id: string, ui_pinned: boolean) =>
    list.change(() => pinning.setPinned({ type: 'PROJECT', id }, ui_pinned), {
      show: (data, isDone) => (isDone ? patched(data, id, { ui_pinned }) : data),
    })

  async function remove(id: string) {
    const isGone = async () => !(await findProject(id, lookUpOptions()))
    await list.change(
      () =>
        accept(projectClient().remove({ project_id: id }), 'success')
          .catch(unlessDone(isGone))
          .catch(lookAgain(id)),
      {
        show(data) {
          const items = data.items.filter((entry) => entry.id !== id)
          return { items, totalCount: data.totalCount - (data.items.length - items.length) }
        },
      },
    )
    bus.emit('cloud.project.remove', { id })
  }

  const inTurn = topic.queue()
  /** One after the other, so that each reads the rank that the one before it got. */
  function move(drop: Drop) {
    const choice = list.key!
    return inTurn(async () => {
      const ranks = await topic.unlessLeft(readNeighbourRanks(choice, drop))
      const display_rank = await accept(topic.unlessLeft(saveRank(drop.entry, ranks)), 'display_rank')
      list.update((data) => ({ ...data, items: patched(data, drop.entry.id, { display_rank }).items.sort(byRank) }))
    })
  }

  return { list, all, create, rename, setPinned, remove, move }
})

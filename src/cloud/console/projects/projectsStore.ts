import { useGlobalEvents } from '@/core/async/buses'
import { createOnce } from '@/core/changes/createOnce'
import { accept, ifNotFound } from '@/core/errors/refusals'
import { contains } from '@/core/listLanguage'
import { freshReadOptions } from '@/core/transport/requestPresets'
import type { Project } from '@/service-definitions/cloud.v1'
import { defineTopicStore } from '@/session/topicStore'
import { usePinning } from '../sidebar/usePinning'
import { byRank, readEntries, readNeighbourRanks, saveRank, type Drop, type ListEntry } from './list/projectEntries'
import { onProjectChangeInOtherTab } from './otherTabs'
import { listProjects, projectClient } from './projectRequests'

type Names = Required<Pick<Project, 'name' | 'description'>>

export const useProjectsStore = defineTopicStore('cloud-projects', (topic) => {
  const list = topic.resource({
    empty: () => ({ items: [] as ListEntry[], totalCount: 0 }),
    read: readEntries,
    keepsDataBetweenKeys: true,
  })
  const pinning = usePinning()
  const bus = useGlobalEvents()
  bus.on((...[name]) => void (name.startsWith('cloud.project.') && list.refresh()))
  onProjectChangeInOtherTab(list.refresh)

  const patched = (data: typeof list.data, id: string, fields: Partial<Project>) => ({
    ...data,
    items: data.items.map((entry) => (entry.id === id ? { ...entry, ...fields } : entry)),
  })

  const sendOnce = createOnce({
    order: () => 'project',
    create: (names: Names) => accept(projectClient().create(names), 'project'),
    find: async ({ name }) =>
      (await listProjects({ filter: contains('name', name) }, freshReadOptions())).items.filter(
        (project) => project.name === name,
      ),
  })
  const create = (names: Names) => list.change(() => sendOnce(names))

  async function rename(id: string, names: Names) {
    await list.change(() => accept(projectClient().update({ project_id: id, ...names }), 'project'), {
      show: (data, { name, description }) => patched(data, id, { name, description }),
    })
    bus.emit('cloud.project.update', { id })
  }

  /** False when a change of its pin is under way already. */
  const setPinned = (id: string, ui_pinned: boolean) =>
    list.change(() => pinning.setPinned({ type: 'PROJECT', id }, ui_pinned), {
      show: (data, isDone) => (isDone ? patched(data, id, { ui_pinned }) : data),
    })

  async function remove(id: string) {
    await list.change(() => accept(projectClient().remove({ project_id: id }), 'success').catch(ifNotFound()), {
      show(data) {
        const items = data.items.filter((entry) => entry.id !== id)
        return { items, totalCount: data.totalCount - (data.items.length - items.length) }
      },
    })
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

  return { list, create, rename, setPinned, remove, move }
})

import { randomUUID } from 'node:crypto'
import type { Project } from '@/service-definitions/cloud.v1'
import { worldState, type World } from '../server/world'
import { startsWithCloud } from './account'
import { pinnedAt, rankBetween } from './ranks'

/** `display_rank` is its place among the pinned items, `inList` that among the projects. */
export interface StoredProject extends Project {
  inList: { display_rank?: string }
}

/** The projects that the products' first services stand in. */
export const projectIds = { default: 'project-default', shop: 'project-shop', media: 'project-media' }

export const newProject = (name: string, last?: StoredProject, facts: Partial<Project> = {}): StoredProject => ({
  id: randomUUID(),
  name,
  description: '',
  inList: { display_rank: rankBetween(last?.inList.display_rank) },
  ...facts,
})

export const projects = worldState((world) => {
  const all: StoredProject[] = []
  const add = (name: string, facts?: Partial<Project>) => all.push(newProject(name, all.at(-1), facts))
  add('Общий проект', { id: projectIds.default, is_default: true })
  if (!startsWithCloud(world)) return all
  add('Магазин', { id: projectIds.shop, description: 'Витрина, заказы и склад', ...pinnedAt('Z') })
  add('Медиатека', { id: projectIds.media, description: 'Фотографии и видео клиентов' })
  add('Песочница', { id: 'project-empty', description: 'Пока пусто' })
  for (let number = 1; number <= 21; number++) add(`Клиент ${number}`)
  return all
})

export const findProject = (world: World, id: unknown) => projects(world).find((project) => project.id === id)

type Member = { project_id?: string }
const memberLists: ((world: World) => Member[])[] = []
/** A product names its records, so that those of a removed project move to the default one. */
export const belongToProjects = (list: (world: World) => Member[]) => void memberLists.push(list)
export const membersOf = (world: World, project: Project) =>
  memberLists.flatMap((list) => list(world)).filter((member) => member.project_id === project.id)

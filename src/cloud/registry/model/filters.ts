/** The registry service takes no brackets, and its OR binds closer than its AND: `allOf` must not join these terms. */
import type { ProjectQuery } from '@/cloud/console'
import { equals, oneOf, search } from '@/core/listLanguage'

/** The text in any of the fields; no filter for an empty text. */
export const searchFilter = (fields: string[], text: string) =>
  text ? fields.map((field) => `${field} : ${JSON.stringify(text)}`).join(' OR ') : undefined

export const projectFilter = (query: Pick<ProjectQuery, 'projectId' | 'search' | 'regions'>) =>
  [equals('project_id', query.projectId), search(['name'], query.search ?? ''), oneOf('region', query.regions ?? [])]
    .filter(Boolean)
    .join(' AND ')

import { equals } from '@/core/listLanguage'
import { createServiceClient } from '@/core/transport/clients'
import { ProjectServiceHttpClient } from '@/service-definitions/cloud.v1'
import type { RequestOptions } from '@/service-definitions/request'

/** The picture of a project without an avatar. */
export const defaultProjectPicture = '/assets/img/common/project-avatar.png'

export const projectPath = (id: string) => `/cloud/projects/${encodeURIComponent(id)}`

export const projectClient = () => createServiceClient(ProjectServiceHttpClient)

/** Each project has several ranks. `display_rank` is that of the list by which the request sorts. */
export async function listProjects(
  request: Parameters<ProjectServiceHttpClient['getList']>[0],
  options?: RequestOptions,
) {
  const { page } = await projectClient().getList(request, options)
  return { items: page?.projects ?? [], totalCount: page?.total_count ?? 0 }
}

export const findProject = async (id: string, options?: RequestOptions) =>
  (await listProjects({ filter: equals('id', id) }, options)).items.at(0)

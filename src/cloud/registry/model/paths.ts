export const registryListPath = '/cloud/registry/list'

export const registryPath = ({ id }: { id: string }) => `${registryListPath}/${encodeURIComponent(id)}`

export const repositoryPath = (registry: { id: string }, name: string) =>
  `${registryPath(registry)}/repository/${name.split('/').map(encodeURIComponent).join('/')}`

/** In the knowledge base's manual. */
export const registryArticle = 'container-registry'

export const registryPicture = '/assets/img/cloud/registry/registryLayer.png'

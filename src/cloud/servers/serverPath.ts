export const serverListPath = '/cloud/servers/list'

export const serverPath = ({ slug }: { slug: string }) => `/cloud/servers/${encodeURIComponent(slug)}`

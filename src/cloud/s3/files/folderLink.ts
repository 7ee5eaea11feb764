import { toSegments } from './objects'

/** The router gets a list: in one joined text it would encode the "/". */
export const folderLink = (slug: string, prefix: string) => ({
  name: 'cloud-s3-files',
  params: { slug, path: toSegments(prefix) },
})

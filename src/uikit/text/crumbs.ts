/** "/var/www/" is "/", "var" and "www", each with the path up to it. */
export function crumbsOf(path: string, root = '/') {
  const names = path.split('/').filter(Boolean)
  return [
    { name: root, path: '/' },
    ...names.map((name, last) => ({ name, path: `/${names.slice(0, last + 1).join('/')}` })),
  ]
}

export const parentOf = (path: string) => crumbsOf(path).at(-2)?.path ?? '/'

import { useRouter } from 'vue-router'

/** Whether the panel has a page at a path: a link into a section that is still to come stays away until then. */
export function useHasPage() {
  const router = useRouter()
  return (path: string) => router.resolve(path).name !== 'not-found'
}

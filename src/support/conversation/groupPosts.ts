import type { Post } from '../ticketRecords'

/** The post continues the previous one, of the same person. */
export const isContinuation = (post: Post, previous?: Post) =>
  (post.customer_info && post.customer_info.name === previous?.customer_info?.name) ||
  (post.support_info?.name && post.support_info.name === previous?.support_info?.name) ||
  false

/** Newest first, in blocks: what one customer, or the support, has written in a row stands together. */
export function groupPosts(posts: readonly Post[]) {
  const blocks: Post[][] = []
  // Reversed: of two posts of the same second the later one comes first.
  for (const post of posts.toReversed().sort((a, b) => b.timestamp - a.timestamp)) {
    const previous = blocks.at(-1)?.at(-1)
    if (previous && ((post.support_info && previous.support_info) || isContinuation(post, previous)))
      blocks.at(-1)!.push(post)
    else blocks.push([post])
  }
  return blocks
}

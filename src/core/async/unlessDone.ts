import { isUnanswered } from '../errors/unanswered'

/**
 * For a change of which perhaps only the reply is lost: `await send().catch(unlessDone(isThere))`. A failure that is no
 * refusal is forgiven when `lookUp`, asking the back end, finds the change made. What it gives stands in for the reply.
 */
export const unlessDone =
  <Reply>(lookUp: () => Promise<Reply | false | undefined>) =>
  async (error: unknown): Promise<Reply> => {
    const reply = isUnanswered(error) && (await lookUp().catch(() => undefined))
    if (!reply) throw error
    return reply
  }

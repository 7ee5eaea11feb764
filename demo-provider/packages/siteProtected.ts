import { PhpSessionServiceHttpClient } from '@/service-definitions/siteProtected.v1'
import { customer, customerFacts } from '../customer'
import { moscowTime } from '../dates'
import { implement } from '../implement'
import { worldState, type World } from '../world'

/** Requests that waited because another one of the same visitor held the PHP session. */
const blockedSessions = worldState((world: World) =>
  world.kind === 'demo'
    ? [
        { domain: `shop-${world.login}.example`, uri: '/cart', file: 'public_html/cart.php', line: 18, seconds: 33 },
        {
          domain: `shop-${world.login}.example`,
          uri: '/checkout',
          file: 'public_html/lib/user.php',
          line: 240,
          seconds: 61,
        },
        { domain: `blog-${world.login}.example`, uri: '/', file: 'public_html/index.php', line: 7, seconds: 12 },
      ]
    : [],
)
customerFacts((world) => ({ warnings: { phpSessionBlocked: blockedSessions(world).length > 0 } }))

const hour = 3_600_000

export default implement(PhpSessionServiceHttpClient, {
  getBlockedPhpSessionSummary(_, world) {
    const records = blockedSessions(world)
    const domains = [...new Set(records.map(({ domain }) => domain))]
    return {
      summary: domains.map((domain) => {
        const own = records.filter((record) => record.domain === domain)
        return { domain, times: own.length, seconds: own.reduce((sum, { seconds }) => sum + seconds, 0) }
      }),
    }
  },
  getBlockedPhpSessionDetails: ({ domain }, world) => ({
    record: blockedSessions(world)
      .filter((record) => record.domain === domain)
      .map(({ uri, file, line, seconds }, index) => ({
        date: moscowTime(Date.now() - (index + 2) * hour),
        uri,
        file,
        line,
        seconds,
      })),
  }),
  sendBlockedPhpSessionSiteReport({ domain }, world) {
    console.log(`[demo provider] ${world.login}: report on ${domain} sent to ${customer(world).contactEmail}`)
    return {}
  },
})

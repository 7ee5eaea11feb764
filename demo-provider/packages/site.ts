import { ProfilerServiceHttpClient } from '@/service-definitions/site.v1'
import { customer, customerFacts } from '../customer'
import { implement } from '../implement'
import { worldState } from '../world'

/** Installing the profiler's web interface takes a while. */
const profiler = worldState(() => ({ installedAt: 0 }))
const installationMs = 20_000

customerFacts((world) => {
  if (!profiler(world).installedAt) return {}
  const fqdn = `profiler.${customer(world).accountHost}`
  return { profilerGui: { link: `https://${fqdn}`, fqdn, documentRoot: 'profiler/public_html' } }
})

export default implement(ProfilerServiceHttpClient, {
  getGuiStage(_, world) {
    const { installedAt } = profiler(world)
    if (!installedAt) return { not_installed: { first_installation: true } }
    return installedAt > Date.now()
      ? { installing: {} }
      : { completed: { login: world.login, password: 'profiler-4821' } }
  },
  reinstallGui(_, world) {
    if (profiler(world).installedAt > Date.now()) return { error: { code: 'ORDER_PROCESSING' } }
    profiler(world).installedAt = Date.now() + installationMs
    customer(world).userNotice.shouldShowTilvoGuiNotice = true
    return { success: true }
  },
})

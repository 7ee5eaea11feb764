import { currentLocale } from '@/core/text/i18n'
import type { AvailableTarget, Target } from '@/service-definitions/lb.v1'

/** A row of the list from which targets are chosen. */
export interface TargetChoice extends Pick<AvailableTarget, 'region' | 'balancer'> {
  target: Target
}

export function serverChoices(servers: AvailableTarget[]): TargetChoice[] {
  const { compare } = new Intl.Collator(currentLocale())
  return servers
    .toSorted((a, b) => compare(a.name ?? '', b.name ?? ''))
    .map(({ service_id, ip, name, running, region, balancer = [] }) => {
      const health = running === undefined ? undefined : running ? 'AVAILABLE' : 'UNAVAILABLE'
      return { target: { type: 'VPS', service_id, ip, name, health }, region, balancer }
    })
}

export function searchChoices(choices: TargetChoice[], text: string | null) {
  const wanted = (text ?? '').trim().toLowerCase()
  return choices.filter(
    ({ target: { name = '', ip = '' } }) => name.toLowerCase().includes(wanted) || ip.includes(wanted),
  )
}

import { currentLocale } from '@/core/text/i18n'
import { matchesSearch } from '@/core/text/search'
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

export const searchChoices = (choices: TargetChoice[], text: string | null) =>
  choices.filter(({ target: { name, ip } }) => [name, ip].some((own) => matchesSearch(own, text)))

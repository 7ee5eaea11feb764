import { computed } from 'vue'
import { accept } from '@/core/errors/refusals'
import { createServiceClient } from '@/core/transport/clients'
import { noInvalidateOptions } from '@/core/transport/requestPresets'
import {
  AntivirusServiceHttpClient,
  type InfectedSiteReport,
  type Malware,
  type MalwareChoice,
  type ReportResult,
} from '@/service-definitions/antivirus.v1'
import { useCustomerStore } from '@/session/customer'
import { defineTopicStore } from '@/session/topicStore'

export interface MalwareEntry extends Malware {
  /** The last healing or restoring has failed. */
  has_error?: boolean
  error_message?: string
}
export interface InfectedSite extends InfectedSiteReport {
  malware: MalwareEntry[]
  infected_count: number
  healed_count: number
}
/** How a healing or a restoring has ended. */
export interface MalwareOutcome {
  errorCount: number
  virusCount: number
}

export const infectedFiles = ({ malware }: Pick<InfectedSite, 'malware'>) =>
  malware.filter(({ is_healed }) => !is_healed)
export const healedFiles = ({ malware }: Pick<InfectedSite, 'malware'>) => malware.filter(({ is_healed }) => is_healed)
export const malwareIds = (files: Malware[]) => files.map(({ malware_id }) => malware_id ?? 0)
/** Without the directories above the account's home. */
export const shortPath = ({ file_name = '' }: Malware) => file_name.split('/').slice(4).join('/')

function countMalware({ malware = [], ...site }: InfectedSiteReport): InfectedSite {
  return {
    ...site,
    malware,
    infected_count: infectedFiles({ malware }).length,
    healed_count: healedFiles({ malware }).length,
  }
}

const failuresOf = ({ result = [] }: ReportResult) => result.filter(({ error }) => error?.error_code)

function markMalwareErrors(site: InfectedSite, results: ReportResult[]): InfectedSite {
  const failures = results.filter(({ report_id }) => report_id === site.report_id).flatMap(failuresOf)
  const malware = site.malware.map((file) => {
    const error = failures.findLast(({ malware_id }) => malware_id === file.malware_id)?.error
    return { ...file, has_error: Boolean(error), error_message: error?.message ?? '' }
  })
  return { ...site, malware }
}

/** The sites in which the server's antivirus has found something. */
export const useImunifyStore = defineTopicStore('imunify', (topic) => {
  const customerStore = useCustomerStore()
  const service = createServiceClient(AntivirusServiceHttpClient)
  const sites = topic.resource({
    empty: (): InfectedSite[] => [],
    read: async (options) => ((await service.getInfectedSites({}, options)).infected_site ?? []).map(countMalware),
  })
  /** Of the last healing or restoring. They outlast a load: the header's dialog leads to a page that loads anew. */
  const lastResults = topic.state((): ReportResult[] => [])
  const sum = (count: (site: InfectedSite) => number) => sites.data.reduce((total, site) => total + count(site), 0)
  const infectedCount = computed(() => sum(({ infected_count }) => infected_count))

  const ignoreWarning = (ignored: boolean) =>
    void customerStore.ignoreNotice('infectedSites', ignored, { reload: true })

  /** After a lost reply nothing has failed, if every chosen file is as it was wanted. */
  async function treat(chosen: MalwareChoice[], filesOf: typeof healedFiles, send: () => Promise<ReportResult[]>) {
    const isDone = (now: InfectedSite[]) =>
      chosen.every(({ report_id, malware_id }) => {
        const done = malwareIds(now.filter((site) => site.report_id === report_id).flatMap(filesOf))
        return malware_id.every((id) => done.includes(id))
      })
    lastResults.value = await sites.change(send, { found: (now) => isDone(now) && [] })
    return lastResults.value
  }

  /** Gives the number of files that have failed. */
  async function healMalware(report: MalwareChoice[]) {
    const before = sites.data
    // A site that is listed no more has no viruses. One that has been checked anew stands there with another report.
    function isStillListed({ report_id }: ReportResult) {
      const known = before.find((site) => site.report_id === report_id)
      return !known || sites.data.some(({ site_id }) => site_id === known.site_id)
    }
    const send = () => accept(service.heal({ report }, noInvalidateOptions()), 'result')
    const results = await treat(report, healedFiles, send)
    if (infectedCount.value === 0) ignoreWarning(true)
    else void customerStore.reloadCustomer(true)
    return results.filter(isStillListed).flatMap(failuresOf).length
  }

  async function revertMalware(report_id: number, malware_id: number[]) {
    const choice = { report_id, malware_id }
    const send = async () => [
      { report_id, result: await accept(service.revert(choice, noInvalidateOptions()), 'result') },
    ]
    const results = await treat([choice], infectedFiles, send)
    ignoreWarning(false) // the malicious code is back
    return results.flatMap(failuresOf).length
  }

  return {
    infectedSites: computed(() => sites.data.map((site) => markMalwareErrors(site, lastResults.value))),
    infectedCount,
    getInfectedSites: () => sites.load(),
    healMalware,
    revertMalware,
    ignoreWarning,
  }
})

import { computed } from 'vue'
import { attempt } from '@/core/changes/outcome'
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
/** A file's path, without the directories above the account's home. */
export const shortPath = ({ file_name = '' }: Malware) => file_name.split('/').slice(4).join('/')

function countMalware({ malware = [], ...site }: InfectedSiteReport): InfectedSite {
  return {
    ...site,
    malware,
    infected_count: infectedFiles({ malware }).length,
    healed_count: healedFiles({ malware }).length,
  }
}

/** The first error code may be left out, as zeros are. */
const failuresOf = ({ result = [] }: ReportResult) => result.filter(({ error }) => error?.error_code || error?.message)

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
  /**
   * The results of the last healing or restoring. They outlast a load: the header's dialog leads to a page that loads
   * the list anew.
   */
  const lastResults = topic.state((): ReportResult[] => [])
  const sum = (count: (site: InfectedSite) => number) => sites.data.reduce((total, site) => total + count(site), 0)
  const infectedCount = computed(() => sum(({ infected_count }) => infected_count))

  const ignoreWarning = (ignored: boolean) =>
    void customerStore.ignoreNotice('infectedSites', ignored, { reload: true })

  /** Sends a healing or restoring. Once it is done, the `chosen` files are among the `treatedFiles`. */
  async function treat(chosen: MalwareChoice[], treatedFiles: typeof healedFiles, send: () => Promise<ReportResult[]>) {
    async function areTreated() {
      const now = await sites.readNewest()
      const isDone = chosen.every(({ report_id, malware_id }) => {
        const treated = malwareIds(now.filter((site) => site.report_id === report_id).flatMap(treatedFiles))
        return malware_id.every((id) => treated.includes(id))
      })
      return isDone && []
    }
    lastResults.value = await sites.change(() => attempt(send, { done: areTreated }))
    return lastResults.value.flatMap(failuresOf).length
  }

  /** Gives the number of files that have failed. */
  async function healMalware(report: MalwareChoice[]) {
    const failures = await treat(report, healedFiles, () =>
      accept(service.heal({ report }, noInvalidateOptions()), 'result'),
    )
    if (infectedCount.value === 0) ignoreWarning(true)
    else void customerStore.reloadCustomer(true)
    return failures
  }

  async function revertMalware(report_id: number, malware_id: number[]) {
    const choice = { report_id, malware_id }
    const failures = await treat([choice], infectedFiles, async () => [
      { report_id, result: await accept(service.revert(choice, noInvalidateOptions()), 'result') },
    ])
    ignoreWarning(false) // the malicious code is back
    return failures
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

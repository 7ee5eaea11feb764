import { confidential, defineService, get, post, type Empty } from './defineService'

export interface Malware {
  malware_id?: number
  /** An absolute path on the hosting server. */
  file_name?: string
  /** The malicious code that was found. */
  signature?: string
  is_healed?: boolean
}
export interface InfectedSiteReport {
  report_id?: number
  site_id?: number
  site_name?: string
  /** Healed files too. */
  malware?: Malware[]
}
/** Files of one site. */
export interface MalwareChoice {
  report_id?: number
  malware_id: number[]
}
export interface ReportResult {
  report_id?: number
  result?: {
    malware_id?: number
    error?: { error_code?: 'COMMON_ERROR' | 'FILE_NOT_FOUND' | 'PERMISSION_DENIED'; message?: string }
  }[]
}

export class AntivirusServiceHttpClient extends defineService(
  'zorun.antivirus.v1.antivirus.AntivirusServiceHttpClient',
  {
    heal: post<{ report: MalwareChoice[] }, { result?: ReportResult[] }>('/v1/antivirus/heal'),
    revert: post<MalwareChoice, ReportResult>('/v1/antivirus/revert'),
    // It quotes the customer's files.
    getInfectedSites: get<Empty, { infected_site?: InfectedSiteReport[] }>(
      '/v1/antivirus/infected-sites',
      confidential,
    ),
  },
) {}

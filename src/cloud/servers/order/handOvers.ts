/** What one screen leaves in the server store for the next. It holds root passwords, and so stays in memory. */
import type { ConfigurationParams } from '@/service-definitions/vps.v1'
import type { Draft } from './draft'

interface SavedSoftwareForm {
  vpsPassword: string
  vpsPasswordIsExpanded: boolean
  /** 0 when none. */
  currentSoftwareId: number
  currentSoftwareVariables: Record<string, string>
  currentSshKeyIds: number[]
}

/** The create form, while the customer is away to add a domain. */
export interface VpsCreateViewData {
  draft: Draft
  /** Where the sliders of the custom configuration stood. */
  sliders?: ConfigurationParams
}

/** The reinstall form, while the customer is away to add a domain. */
export interface VpsSoftwareReinstallViewData extends SavedSoftwareForm {
  /** The server that the form was filled in for. No other server's form may show it. */
  slug: string
  isCollapsed: boolean
  /** The plans of one software share its id. */
  currentLicenseId?: number
}

/** Lets the domain screens put a new domain into the saved form and lead back to it. */
export interface ResumeSoftwareInstallation {
  path: string
  /** The software's name. */
  software: string
  setVariable(value: string): void
  clearData(): void
}

export interface ServerAccessInfo {
  /** The new server. No other server's page may show its password. */
  slug: string
  login: string
  password: string
  /** Both are empty for a server without an address. */
  ip: string
  ssh: string
}

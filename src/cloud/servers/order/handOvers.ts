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
  /** Of the custom configuration. */
  sliders?: ConfigurationParams
}

/** The same of the reinstall form. */
export interface VpsSoftwareReinstallViewData extends SavedSoftwareForm {
  /** Of the server that it was filled in for: no other may show it. */
  slug: string
  isCollapsed: boolean
  /** The plans of one software share its id. */
  currentLicenseId?: number
}

/** Lets the domain screens put a new domain into the saved form and lead back to it. */
export interface ResumeSoftwareInstallation {
  path: string
  /** Its name. */
  software: string
  setVariable(value: string): void
  clearData(): void
}

export interface ServerAccessInfo {
  /** Of the server: no other's page may show it. */
  slug: string
  login: string
  password: string
  /** Both are empty for a server without an address. */
  ip: string
  ssh: string
}

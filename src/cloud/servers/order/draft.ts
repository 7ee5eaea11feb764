import { reactive } from 'vue'
import { generateDefaultName } from '@/cloud/console'
import { CLOUD_REGION } from '@/core/constants'
import type { PrivateNetwork, Snapshot, SshKey, VpsConfiguration } from '@/service-definitions/vps.v1'
import type { Image } from '@/service-definitions/vpsImageManager.v1'
import { generatePassword } from '@/uikit/fields/passwords'
import { VpsConfigurationGroup } from '../configurations/configurations'
import { VpsSourceType } from './serverOrder'
import type { SoftwareEntry } from '../marketplace/software'
import type { DriveItem } from './driveItems'
import { ExternalIpOption } from './networkChoice'

/** The server that the customer is putting together. Source, region and size change through `useSelection`. */
export interface Draft {
  sourceType: VpsSourceType
  software?: SoftwareEntry
  variables: Record<string, string>
  additionalFieldsIsCollapsed: boolean
  snapshot?: Snapshot
  isSnapshotLicensed: boolean
  image?: Image

  regionId: string
  group: string
  /** In the custom group the sliders' configuration counts instead. */
  fixedConfiguration?: VpsConfiguration

  /** An `ExternalIpOption`, or an address that the customer has. */
  externalIp: string
  joinsPrivateNetwork: boolean
  privateNetwork?: PrivateNetwork
  privateIp: string
  drives: DriveItem[]

  sshKeys: SshKey[]
  password: string
  passwordIsExpanded?: boolean
  additionalParamsIsCollapsed: boolean
  fmAccessIsEnabled: boolean

  name: string
  projectId: string
  isPinned: boolean
  /** Goals of the click statistics that are reached once the server is created. */
  pendingGoals: { goal: string; subGoal: string }[]
}

export const createDraft = (): Draft =>
  reactive({
    sourceType: VpsSourceType.Software,
    variables: {},
    additionalFieldsIsCollapsed: true,
    isSnapshotLicensed: false,
    regionId: CLOUD_REGION,
    group: VpsConfigurationGroup.Standard,
    externalIp: ExternalIpOption.NewIpv4,
    joinsPrivateNetwork: false,
    privateIp: '',
    drives: [],
    sshKeys: [],
    password: generatePassword(12, 'hard'),
    passwordIsExpanded: false,
    additionalParamsIsCollapsed: true,
    fmAccessIsEnabled: true,
    name: generateDefaultName(25),
    projectId: '',
    isPinned: true,
    pendingGoals: [],
  })

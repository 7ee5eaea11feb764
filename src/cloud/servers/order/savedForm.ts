/** The form waits in the server store while the customer is away to add a domain. */
import { DRIVE_QUERY_PARAMETER } from '@/cloud/network'
import type { ConfigurationParams } from '@/service-definitions/vps.v1'
import type { SoftwareField } from '../marketplace/software'
import { useVpsListStore } from '../vpsListStore'
import { useVpsStore } from '../vpsStore'
import type { Draft } from './draft'
import type { VpsCreateViewData } from './handOvers'

export const CREATE_PATH = '/cloud/servers/create'

export function saveForm(draft: Draft, sliders: ConfigurationParams | undefined, field: SoftwareField) {
  const store = useVpsStore()
  store.vpsCreateViewData = { draft: { ...draft, variables: { ...draft.variables } }, sliders }
  const query = new URLSearchParams(draft.drives.map(({ id }) => [DRIVE_QUERY_PARAMETER, id]))
  if (draft.projectId) query.set('project_id', draft.projectId)
  useVpsListStore().resumeVpsSoftwareInstallation = {
    path: `${CREATE_PATH}?${query}`,
    software: draft.software?.name ?? '',
    setVariable(value) {
      if (store.vpsCreateViewData) store.vpsCreateViewData.draft.variables[field.common.variable] = value
    },
    clearData: () => void (store.vpsCreateViewData = undefined),
  }
}

/**
 * What is on offer may have changed meanwhile: software and keys are looked up anew. Who never came back to the form and
 * begins another server has another project and other drives in mind: these the address tells.
 */
export function restoreForm(draft: Draft, { draft: saved }: VpsCreateViewData) {
  const store = useVpsStore()
  const software = store.softwareList.find(
    ({ id, license_info }) => id === saved.software?.id && license_info?.id === saved.software?.license_info?.id,
  )
  const sshKeys = store.sshKeys.filter(({ id }) => saved.sshKeys.some((key) => key.id === id))
  const { projectId, drives } = draft
  Object.assign(draft, saved, { software, sshKeys, variables: { ...saved.variables }, projectId, drives })
}

import { computed, reactive, ref, shallowRef, watch } from 'vue'
import type { InstalledSoftwareInfo, VpsInfo } from '@/service-definitions/vps.v1'
import { generatePassword } from '@/uikit/fields/passwords'
import { byWeight } from '../../marketplace/catalogue'
import { provideServerForm } from '../../marketplace/fields/serverForm'
import { initialSoftwareVariables } from '../../marketplace/fields/variables'
import type { SoftwareEntry, SoftwareField } from '../../marketplace/software'
import { fits, sizesOf } from '../../configurations/matching'
import { serverPath } from '../../serverPath'
import { useVpsListStore } from '../../vpsListStore'
import { useVpsStore } from '../../vpsStore'

type Variables = Record<string, string>

function entryOf(list: SoftwareEntry[], installed?: InstalledSoftwareInfo) {
  const license = installed?.license?.find(({ primary }) => primary)
  return list.find(
    ({ slug, license_info }) => slug === installed?.slug && (!license?.id || license_info?.plan === license.plan),
  )
}

const valuesOf = (installed?: InstalledSoftwareInfo): Variables =>
  Object.fromEntries(
    installed?.field_value?.flatMap(({ variable, value }) => (variable && value ? [[variable, value]] : [])) ?? [],
  )

/** What the reinstall form holds. It starts as the server is, or as the customer left it to add a domain. */
export function useReinstallChoice(server: () => VpsInfo) {
  const store = useVpsStore()
  const left = store.vpsSoftwareReinstallViewData
  const saved = left?.slug === server().slug ? left : undefined

  const isCollapsed = ref(saved?.isCollapsed ?? true)
  const password = ref(saved?.vpsPassword ?? generatePassword(12, 'hard'))
  const isPasswordExpanded = ref(saved?.vpsPasswordIsExpanded)

  const keyIds = ref(saved?.currentSshKeyIds ?? server().ssh_keys?.map(({ id }) => id) ?? [])
  const keys = computed({
    get: () => store.sshKeys.filter(({ id }) => keyIds.value.includes(id)),
    set: (chosen) => (keyIds.value = chosen.map(({ id }) => id)),
  })

  const list = computed(() => byWeight(store.softwareList))
  const software = shallowRef<SoftwareEntry>()
  const variables = ref<Variables>({})
  /** What was typed for each software, by its name. */
  const remembered = new Map<string | undefined, Variables>()

  function preselect() {
    if (software.value) return
    const installed = server().software
    software.value = saved
      ? list.value.find(
          ({ id, license_info }) => id === saved.currentSoftwareId && license_info?.id === saved.currentLicenseId,
        )
      : entryOf(list.value, installed)
    if (!software.value) return
    const given = saved?.currentSoftwareVariables ?? valuesOf(installed)
    variables.value = { ...initialSoftwareVariables(software.value), ...given }
  }
  watch(list, preselect, { immediate: true })

  function choose(entry?: SoftwareEntry) {
    if (software.value) remembered.set(software.value.name, variables.value)
    software.value = entry
    variables.value = initialSoftwareVariables(entry, remembered.get(entry?.name))
  }

  const isIncompatible = (entry: SoftwareEntry) => !fits(sizesOf(server().configuration), sizesOf(entry.requirements))

  function saveForReturn({ common }: SoftwareField) {
    store.vpsSoftwareReinstallViewData = {
      slug: server().slug,
      isCollapsed: isCollapsed.value,
      vpsPassword: password.value,
      vpsPasswordIsExpanded: !!isPasswordExpanded.value,
      currentSoftwareId: software.value?.id ?? 0,
      currentLicenseId: software.value?.license_info?.id,
      currentSoftwareVariables: { ...variables.value },
      currentSshKeyIds: [...keyIds.value],
    }
    useVpsListStore().resumeVpsSoftwareInstallation = {
      path: `${serverPath(server())}/settings`,
      software: software.value?.name ?? '',
      setVariable(value) {
        const form = store.vpsSoftwareReinstallViewData
        if (form) form.currentSoftwareVariables[common.variable] = value
      },
      clearData: () => (store.vpsSoftwareReinstallViewData = undefined),
    }
  }
  const { isCheckingDomain } = provideServerForm({ beforeAction: saveForReturn, vps: server })

  return reactive({
    isCollapsed,
    password,
    isPasswordExpanded,
    keys,
    list,
    software,
    variables,
    choose,
    isIncompatible,
    isCheckingDomain,
  })
}

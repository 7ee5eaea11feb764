import { ref, watch } from 'vue'
import { t } from '@/core/text/i18n'
import { freshReadOptions } from '@/core/transport/requestPresets'
import type { Form } from '@/uikit/fields/useForm'
import { useLbStore } from '../lbStore'
import { validatePrivateAddress } from '../model/rules'
import type { BalancerDraft } from './balancerDraft'

export type BalancerAddress = ReturnType<typeof useBalancerAddress>

/** Keeps the draft's address in step with its region and access. */
export function useBalancerAddress(draft: BalancerDraft, form: Form) {
  const { api, freeIps, privateNetwork } = useLbStore()
  const isPrivate = () => draft.access_type === 'PRIVATE'
  /** The address that the service has last called taken. */
  const taken = ref<string>()

  /** Drops the chosen address and reads anew what is on offer. */
  async function renew() {
    const { region } = draft
    draft.ip_address = taken.value = undefined
    if (!isPrivate()) return freeIps.load(region)
    const { suggested_ip } = await privateNetwork.load(region)
    if (!isPrivate() || draft.region !== region) return
    draft.ip_address = suggested_ip || undefined
    await form.checkField('ip')
  }
  watch([() => draft.region, () => draft.access_type], renew, { immediate: true })

  const isInSubnet = (ip?: string) => validatePrivateAddress(ip, privateNetwork.data)
  const isFree = (ip?: string) => ip !== taken.value || t('Адрес уже занят. Укажите другой адрес из подсети.')

  /** A check that fails lets the address pass: the order has the last word. */
  async function checkTaken() {
    const { region, ip_address: ip } = draft
    if (!isPrivate() || !ip || isInSubnet(ip) !== true) return
    const reply = await api.configurator.checkPrivateIp({ region, ip }, freshReadOptions()).catch(() => undefined)
    if (!isPrivate() || draft.region !== region || draft.ip_address !== ip) return
    taken.value = reply?.data && !reply.data.available ? ip : undefined
    await form.checkField('ip')
  }

  return { renew, checkTaken, field: () => form.field('ip', [isInSubnet, isFree]) }
}

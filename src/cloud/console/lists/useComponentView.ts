import { readonly, ref } from 'vue'
import { latest } from '@/core/async/latest'
import { useRequestQueue } from '@/core/async/requestQueue'
import { ListViewMode } from '@/core/constants'
import { createServiceClient } from '@/core/transport/clients'
import { spareOptions } from '@/core/transport/requestPresets'
import { UiServiceHttpClient } from '@/service-definitions/cloudProtected.v1'

/** Whether a list shows as a table or as cards. The back end remembers it by the list's id. */
export function useComponentView(componentId: string) {
  const service = createServiceClient(UiServiceHttpClient)
  const view = ref(ListViewMode.Table)
  const loads = latest()
  const saves = useRequestQueue()

  async function loadView() {
    const isNewest = loads.begin()
    const { settings } = await service.getSettings({}, spareOptions()) // the rows wait for it
    if (!settings || !isNewest()) return
    const saved = settings.component_settings?.component_view?.find((entry) => entry.component_id === componentId)
    view.value = saved?.view_type === 'cards' ? ListViewMode.Cards : ListViewMode.Table
  }

  /** Shows at once, and stays so when the saving fails. */
  async function setView(chosen: ListViewMode) {
    loads.drop()
    view.value = chosen
    await saves.addRequest(() => service.changeViewType({ component_id: componentId, view_type: chosen }))
  }

  return { view: readonly(view), loadView, setView }
}

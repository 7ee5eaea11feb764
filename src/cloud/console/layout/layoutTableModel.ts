import { reactive, watch } from 'vue'
import { ListViewMode } from '@/core/constants'
import { t } from '@/core/text/i18n'
import type { ListSort } from '@/uikit/lists/useList'
import { useComponentView } from '../lists/useComponentView'

/** What the customer has chosen in a list's head. */
export interface LayoutTableModel {
  /** The field's clear button makes it null. */
  query?: string | null
  filter?: string
  sort?: ListSort
  view?: ListViewMode
}

export interface SortEntry {
  value: string
  asc: string
  desc: string
  orders?: ListSort['order'][]
}
export interface MenuEntry<Value = string> {
  name: string
  icon: string
  value: Value
}
export interface ListLimit {
  current?: number
  max?: number
  tooltip?: string
}

/** Saves every change of the model's view. Ends once the saved one stands in the model. */
export async function keepView(model: LayoutTableModel, componentId: string) {
  const { view, loadView, setView } = useComponentView(componentId)
  watch(
    () => model.view,
    (chosen) => chosen && chosen !== view.value && setView(chosen),
  )
  await loadView()
  model.view = view.value
}

/** The model of a `CloudCommonLayoutTable`. With an id its view is remembered, and has to be waited for. */
export function useLayoutTableModel(initial?: LayoutTableModel): LayoutTableModel
export function useLayoutTableModel(initial: LayoutTableModel, componentId: string): Promise<LayoutTableModel>
export function useLayoutTableModel(initial: LayoutTableModel = {}, componentId?: string) {
  const model = reactive({ ...initial })
  return componentId ? keepView(model, componentId).then(() => model) : model
}

/** For a list that shows as a table or as cards. */
export const listViews = (): MenuEntry<ListViewMode>[] => [
  { name: t('Список'), icon: 'fileList-16-outlined', value: ListViewMode.Table },
  { name: t('Карточки'), icon: 'viewGrid-16-outlined', value: ListViewMode.Cards },
]

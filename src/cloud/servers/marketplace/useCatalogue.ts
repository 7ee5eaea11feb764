import { computed, onScopeDispose, ref, shallowRef, watch, type Ref } from 'vue'
import { useResource } from '@/core/changes/useResource'
import { t } from '@/core/text/i18n'
import { createServiceClient } from '@/core/transport/clients'
import { MarketplaceServiceHttpClient } from '@/service-definitions/vps.v1'
import {
  ALL_ITEMS_ID,
  byWeight,
  categoriesOf,
  type CategoryGroup,
  PINNED_ITEMS_ID,
  type SoftwareListRequest,
} from './catalogue'
import { toSoftwareEntries, type SoftwareEntry } from './software'
import { allItems, type CatalogueView } from './useCatalogueView'

const searchDelay = 700

const isSameView = (one: CatalogueView, other?: CatalogueView) => one.kind === other?.kind && one.value === other.value

/** What the open catalogue shows for its view. A view that names nothing known shows everything. */
export function useCatalogue(view: Ref<CatalogueView>, entries: () => SoftwareEntry[]) {
  const categories = computed(() => categoriesOf(entries()))

  /** Versions and licences share one page of documentation: the view does not tell which of them was meant. */
  const clicked = shallowRef<SoftwareEntry>()
  const opened = computed(() => {
    const { kind, value } = view.value
    if (kind !== 'software') return undefined
    const documented = [clicked.value, ...entries()].find(
      (entry) => entry && (entry.documentation_slug ?? '') === value,
    )
    // A server's page leads here by the software's own slug.
    return documented ?? entries().find(({ slug }) => slug === value)
  })
  function open(entry: SoftwareEntry) {
    clicked.value = entry
    view.value = { kind: 'software', value: entry.documentation_slug ?? '' }
  }

  /** Stays behind the documentation, which leads back to it. */
  const listView = computed<CatalogueView>((before = allItems) => {
    const next = view.value.kind === 'software' ? (opened.value ? before : allItems) : view.value
    return isSameView(next, before) ? before : next
  })
  const searched = computed(() => (listView.value.kind === 'search' ? listView.value.value : ''))
  const category = computed(() => {
    if (searched.value) return undefined
    const known = categories.value.map((group) => group.category)
    return known.find(({ sys_name }) => sys_name === listView.value.value) ?? known[0]
  })

  const isAll = computed(() => category.value?.sys_name === ALL_ITEMS_ID)
  function listRequest(): SoftwareListRequest | undefined {
    const name = category.value?.sys_name
    if (isAll.value) return undefined
    if (!name) return { display_name: searched.value }
    return name === PINNED_ITEMS_ID ? { is_pinned: true } : { category_name: name }
  }
  const found = useResource({
    empty: (): SoftwareEntry[] => [],
    key: listRequest,
    async read(options, request: SoftwareListRequest) {
      const { software } = await createServiceClient(MarketplaceServiceHttpClient).getSoftwareList(request, options)
      return byWeight(toSoftwareEntries(software ?? []))
    },
  })

  const groups = computed((): CategoryGroup[] => {
    if (!isAll.value)
      return [{ category: category.value ?? { sys_name: '', name: t('Свой фильтр') }, softwareList: found.data }]
    const [all, ...others] = categories.value
    // "All" would repeat the others, unless there are items that belong to none of them.
    const isNeeded = !entries().length || entries().some((entry) => !entry.category?.length)
    return [...others.filter(({ softwareList }) => softwareList.length), ...(isNeeded ? [all] : [])]
  })

  const searchText = ref(searched.value)
  let timer: ReturnType<typeof setTimeout> | undefined
  /** A view arrives a moment after it was asked for, and the customer may have typed on meanwhile. */
  let typedView: CatalogueView | undefined
  function search(text: string | null) {
    searchText.value = text ?? ''
    clearTimeout(timer)
    if (text) timer = setTimeout(() => (view.value = typedView = { kind: 'search', value: text }), searchDelay)
    else view.value = typedView = allItems
  }
  /** Drops a search that is still waiting to be shown: it would take the customer away from what he has chosen since. */
  function dropTyped() {
    clearTimeout(timer)
    searchText.value = searched.value
  }
  watch(view, (next) => {
    if (!isSameView(next, typedView)) dropTyped()
    typedView = undefined
  })
  function selectCategory(value: string) {
    dropTyped()
    view.value = { kind: 'category', value }
  }

  onScopeDispose(() => clearTimeout(timer))

  return {
    categories,
    category,
    selectCategory,
    groups,
    isLoading: computed(() => !isAll.value && found.isLoading),
    hasFailed: computed(() => found.hasFailed),
    load: () => found.load(found.key!),
    searchText,
    search,
    dropTyped,
    opened,
    open,
    back: () => void (view.value = listView.value),
  }
}

import { computed, reactive, shallowReactive, watch } from 'vue'
import { CLOUD_REGION } from '@/core/constants'
import { parseAddress } from '@/core/links/addresses'
import type { VpsInfo } from '@/service-definitions/vps.v1'
import { useVpsImageStore } from '../imageStore'
import { suggestName, suggestServerName } from '../rules'

type SourceKind = 'file' | 'link' | 'server'
export type ImageDraft = ReturnType<typeof useImageDraft>['draft']

/** Where no region is offered at all. */
const lastResortRegion = 'ru2'

/** What the customer has entered. Each source suggests a name, a server also its region. */
export function useImageDraft(currentVps?: VpsInfo) {
  const store = useVpsImageStore()
  const blank = () => ({
    file: null as File | null,
    link: '',
    server: null as VpsInfo | null,
    name: '',
    region: CLOUD_REGION,
  })
  const draft = shallowReactive({
    ...blank(),
    kind: (currentVps ? 'server' : 'file') as SourceKind,
    server: currentVps ?? null,
    stopsServer: true,
  })

  const regions = computed(() => store.imagesRegionsCollection.filter(({ available }) => available))
  const regionId = computed(() => {
    const wanted = draft.server?.region ?? draft.region
    return (regions.value.find(({ id }) => id === wanted) ?? regions.value[0])?.id ?? lastResortRegion
  })

  watch(
    () => draft.kind,
    () => Object.assign(draft, blank()),
  )
  watch(
    () => draft.server?.id,
    () => draft.server && (draft.name = suggestServerName(draft.server)),
    { immediate: true },
  )
  watch(
    () => draft.file,
    (file) => file?.name && (draft.name = suggestName(file.name, 'File image')),
  )
  watch(
    () => parseAddress(draft.link)?.pathname,
    (path) =>
      path !== undefined &&
      (draft.name = suggestName(
        path
          .split('/')
          .at(-1)
          ?.replaceAll('%20', ' ')
          .replace(/%[\dA-F]{2}/gi, ''),
        'Link image',
      )),
  )

  /** Where the server's own region keeps no images: its disk leaves for another, perhaps another country. */
  const isElsewhere = computed(() => !!draft.server?.region && draft.server.region !== regionId.value)

  return { draft, place: reactive({ regions, regionId, isElsewhere }) }
}

import {
  onActivated,
  onBeforeUnmount,
  onDeactivated,
  shallowReactive,
  shallowRef,
  watchEffect,
  type ShallowRef,
} from 'vue'
import { spoken } from '../feedback/spoken'

export interface PageHead {
  title: string
  description?: string
}

const pages = shallowReactive<{ head: () => PageHead; isShown: ShallowRef<boolean> }[]>([])

function write({ title, description = '' }: PageHead) {
  document.title = title
  spoken.value = title.split(' | ')[0]! // no screen reader notices a new title
  let meta = document.querySelector<HTMLMetaElement>('meta[name=description]')
  if (!meta) {
    meta = Object.assign(document.createElement('meta'), { name: 'description' })
    document.head.append(meta)
  }
  meta.content = description
}

// Outside of any component: it has to outlive each page.
watchEffect(() => write(pages.findLast(({ isShown }) => isShown.value)?.head() ?? { title: 'Zorun' }), {
  flush: 'post',
})

/**
 * The browser's title and the page's description for as long as the calling page is shown, following whatever they are made
 * of. A page inside another one wins over it.
 */
export function usePageHead(head: () => PageHead) {
  const page = { head, isShown: shallowRef(true) }
  pages.push(page)
  onActivated(() => void (page.isShown.value = true))
  onDeactivated(() => void (page.isShown.value = false))
  onBeforeUnmount(() => void pages.splice(pages.indexOf(page), 1))
}

import { reactive, shallowRef } from 'vue'

export interface Opened<Subject> {
  isOpen: boolean
  /** Each opening has its own. */
  readonly key: number
  /** What the dialog was opened for last. It stays while the dialog fades out. */
  readonly subject: Subject | undefined
  open(subject: Subject): void
  close(): void
}

/**
 * A dialog that is opened for one of many things:
 *
 *     const removal = useOpened<Site>()
 *     removal.open(site)
 *     <AdaptiveModal v-model="removal.isOpen">
 *       <RemoveSite v-if="removal.subject" :key="removal.key" :site="removal.subject" @close="removal.close" />
 */
export function useOpened<Subject>() {
  const subject = shallowRef<Subject>()
  const opened = reactive({
    isOpen: false,
    key: 0,
    subject,
    open(next: Subject) {
      subject.value = next
      opened.key++
      opened.isOpen = true
    },
    close: () => void (opened.isOpen = false),
  }) as { -readonly [Name in keyof Opened<Subject>]: Opened<Subject>[Name] }
  return opened as Opened<Subject>
}

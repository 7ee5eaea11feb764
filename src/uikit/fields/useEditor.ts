import { computed, reactive, ref, watch, type Ref } from 'vue'
import { editOf, isSame, type Edit } from '@/core/changes/edits'
import type { Resource } from '@/core/changes/resource'
import { GlobalErrorHandler } from '@/core/errors/errorHandler'

/**
 * The fields of a form over a record that others change too. The record is read anew when the form opens; whatever comes
 * in later goes into the fields that have not been edited. The store saves what was edited, and nothing else. A method that
 * takes a single field needs none of this.
 *
 *     const editor = useEditor(store.info, contractOf)
 *     const form = useForm(() => editor.save(store.saveContract))
 *     <v-text-field v-model="editor.fields.position" …>
 *
 *     const saveContract = (edit: Edit<Contract>) => info.edit((newest) => send(edit(contractOf(newest))))
 */
export function useEditor<Data, Key, Fields extends object>(
  record: Resource<Data, Key>,
  fieldsOf: (data: Data) => Fields,
) {
  const copyOf = (data: Data): Fields => JSON.parse(JSON.stringify(fieldsOf(data)))
  let shown = copyOf(record.data)
  const fields = ref(copyOf(record.data)) as Ref<Fields>

  record.load(record.key as Key).catch(GlobalErrorHandler.handleIfThrowable)
  watch(
    () => record.data,
    (data) => {
      fields.value = editOf(shown, fields.value)(copyOf(data)) // typing must not reach what it is compared with
      shown = copyOf(data)
    },
  )

  return reactive({
    fields,
    isEdited: computed(() => !isSame(fields.value, shown)),
    /** What was edited, as it is now: the form may go on being edited. */
    save: <Reply>(send: (edit: Edit<Fields>) => Promise<Reply>) => send(editOf(shown, fields.value)),
  })
}

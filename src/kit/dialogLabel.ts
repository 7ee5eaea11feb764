import { injectDialogRootContext } from 'reka-ui'
import { defineComponent, getCurrentInstance, onMounted } from 'vue'

/** Names the dialog around it after the first heading inside. */
export const ZrDialogLabel = defineComponent({
  name: 'ZrDialogLabel',
  setup() {
    const dialog = injectDialogRootContext()
    const instance = getCurrentInstance()
    onMounted(() => {
      const content = (instance?.vnode.el as Node | null)?.parentElement
      const title = content?.querySelector('.zui-card__title, h1, h2, h3, [data-dialog-title]')
      if (!title) return
      title.id ||= dialog.titleId
      dialog.titleId = title.id
      content!.setAttribute('aria-labelledby', title.id)
    })
    return () => null
  },
})

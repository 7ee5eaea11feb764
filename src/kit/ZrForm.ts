import { defineComponent, h, shallowRef } from 'vue'
import { VForm } from 'vuetify/components/VForm'
import { useKitComponent } from './context'

/** A form that checks its fields before it is sent; fields of the widget set may stand in it as well. */
export const ZrForm = defineComponent({
  name: 'ZrForm',
  inheritAttrs: false,
  setup(_, { attrs, slots, expose }) {
    const kit = useKitComponent('form', 'root', () => attrs)
    const form = shallowRef<VForm>()
    expose({
      get errors() {
        return form.value?.errors
      },
      get items() {
        return form.value?.items
      },
      get isValid() {
        return form.value?.isValid
      },
      get isValidating() {
        return form.value?.isValidating
      },
      validate: () => form.value!.validate(),
      reset: () => form.value!.reset(),
      resetValidation: () => form.value!.resetValidation(),
    })
    return () => h(VForm, { ...attrs, ref: form, class: [kit.class, attrs.class] }, slots)
  },
}) as unknown as typeof VForm

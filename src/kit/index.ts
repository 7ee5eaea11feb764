export { default as DayField } from './DayField.vue'
export { default as SubTabs } from './SubTabs.vue'
export { default as ZrDatePicker } from './ZrDatePicker.vue'

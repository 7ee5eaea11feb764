import { ref } from 'vue'

/** The request to update the phone app stands in place of the page, under the status bar too. */
export const isUpdatePromptOpen = ref(false)

import { shallowRef } from 'vue'

/** What App.vue says aloud next: for changes that only eyes notice. */
export const spoken = shallowRef('')

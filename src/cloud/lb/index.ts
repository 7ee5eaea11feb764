export { default as CloudLbTableBalancer } from './list/CloudLbTableBalancer.vue'
export { useLbStore } from './lbStore'

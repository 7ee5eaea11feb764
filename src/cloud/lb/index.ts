export { default as CloudLbTableBalancer } from './list/CloudLbTableBalancer.vue'

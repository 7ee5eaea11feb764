export { default as CloudLbTableBalancer } from './list/CloudLbTableBalancer.vue'
export { balancerListPath, balancerPath } from './model/balancer'

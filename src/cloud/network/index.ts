export * from './addresses'
export { useVpsNetworkStore } from './vpsNetworkStore'

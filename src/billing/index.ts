export { useOrder, type Order } from './useOrder'
export { usePayment } from './usePayment'
export { useServicesStore } from './servicesStore'

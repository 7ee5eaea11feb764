export { useOrder, type Order } from './useOrder'
export { usePayment } from './usePayment'
export { useServicesStore } from './servicesStore'
export type { FastPayService } from './fastPay/behavior'

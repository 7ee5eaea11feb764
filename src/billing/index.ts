export { useOrder, type Order } from './useOrder'
export { usePayment } from './usePayment'
export { SubmitPlanError, useServicesStore } from './servicesStore'

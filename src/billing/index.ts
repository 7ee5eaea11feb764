export { usePayment } from './usePayment'
export { default as PaymentDialog } from './PaymentDialog.vue'
export { SubmitPlanError, useServicesStore } from './servicesStore'

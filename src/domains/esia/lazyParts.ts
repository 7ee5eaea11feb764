/** What the section's other screens show of the portal. None of it loads until it is shown. */
import { defineAsyncComponent } from 'vue'

export const DomainsEsiaVerifyAlert = defineAsyncComponent(() => import('./administrator/DomainsEsiaVerifyAlert.vue'))
export const AdministratorConfirmation = defineAsyncComponent(
  () => import('./administrator/AdministratorConfirmation.vue'),
)
export const DomainsAdministratorEsiaActions = defineAsyncComponent(
  () => import('./administrator/DomainsAdministratorEsiaActions.vue'),
)
export const DomainsAdministratorEsiaChangeOrder = defineAsyncComponent(
  () => import('./orders/DomainsAdministratorEsiaChangeOrder.vue'),
)
export const DomainsRegisterEsiaSummary = defineAsyncComponent(() => import('./DomainsRegisterEsiaSummary.vue'))

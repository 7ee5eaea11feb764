import { ContractServiceHttpClient } from '@/service-definitions/documentProtected.v1'
import { ownerDetails } from '../account/customer'
import { implement } from '../server/implement'

export default implement(ContractServiceHttpClient, {
  updateContractDetails({ signatory_basis: basis, signatory_position: position, signatory_full_name }, world) {
    ownerDetails(world).contract_signatory = { basis, position, full_name: signatory_full_name }
    return { success: {} }
  },
})

/** The customer's contract and closing documents. */
import { defineService, put, type Empty, type Refusal } from './defineService'

// contract

export class ContractServiceHttpClient extends defineService(
  'zorun.documentProtected.v1.contract.ContractServiceHttpClient',
  {
    updateContractDetails: put<
      { signatory_basis: string; signatory_position: string; signatory_full_name: string },
      { success?: Empty; error?: Refusal<'CODE_UNSPECIFIED'> }
    >('/v1/document-protected/contract/details'),
  },
) {}

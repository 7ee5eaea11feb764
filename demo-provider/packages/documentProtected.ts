import { ContractServiceHttpClient } from '@/service-definitions/documentProtected.v1'
import { ownerDetails } from '../account/customer'
import { implement, implementPath } from '../server/implement'

/** One page with one line of Latin text. */
const pdfOf = (line: string) => `%PDF-1.4
1 0 obj <</Type /Catalog /Pages 2 0 R>> endobj
2 0 obj <</Type /Pages /Kids [3 0 R] /Count 1>> endobj
3 0 obj <</Type /Page /Parent 2 0 R /MediaBox [0 0 595 842] /Contents 4 0 R
/Resources <</Font <</F <</Type /Font /Subtype /Type1 /BaseFont /Helvetica>> >> >> >> endobj
4 0 obj <</Length ${line.length + 30}>> stream
BT /F 16 Tf 72 760 Td (${line}) Tj ET
endstream endobj
trailer <</Root 1 0 R>>
%%EOF`

export default [
  ...implement(ContractServiceHttpClient, {
    updateContractDetails({ signatory_basis: basis, signatory_position: position, signatory_full_name }, world) {
      ownerDetails(world).contract_signatory = { basis, position, full_name: signatory_full_name }
      return { success: {} }
    },
  }),

  ...implementPath('GET', '/document/download/contract', (_, world, call) => {
    call.setHeader('content-type', 'application/pdf')
    call.setHeader('content-disposition', 'attachment; filename="contract.pdf"')
    return Buffer.from(pdfOf(`Contract with ${world.login}`))
  }),
]

import { OperationServiceHttpClient } from '@/service-definitions/esiaProtected'
import { customer, ownerDetails } from '../account/customer'
import { implement } from '../server/implement'

export default implement(OperationServiceHttpClient, {
  get(_, world) {
    const { isOrganization, fullName } = customer(world)
    const { birth_date, passport } = ownerDetails(world)
    if (isOrganization) return { success: { info: { org_info: { name: fullName, inn: '7830002293' } } } }
    const registry_user_info = {
      fio: fullName,
      document: `${passport?.series} ${passport?.number}`,
      birthday: birth_date,
    }
    return { success: { info: { user_info: {}, registry_user_info } } }
  },
})

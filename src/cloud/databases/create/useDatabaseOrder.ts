import { useRouter } from 'vue-router'
import {
  CLOUD_DATABASE_FEATURES,
  CLOUD_DATABASE_TYPES,
  serviceNameRefusals,
  singleServiceOrder,
  useCloudMonitoringStore,
  useCloudOrder,
} from '@/cloud/console'
import { ifSoon, slowLine } from '@/core/async/ifSoon'
import { createAbortError } from '@/core/errors/errors'
import { RefusalError, type RefusalTable } from '@/core/errors/refusals'
import { t } from '@/core/text/i18n'
import type { CreateServiceRequest, CreateServiceResponse, Service } from '@/service-definitions/cloud.v1'
import type { DatabaseEngine } from '@/service-definitions/cloudDatabase.v1'
import { GoalTracker } from '@/shell/statistics/metrics'
import type { Cost } from '@/uikit/text/prices'
import { databasePath, getDatabaseServiceMonitorableResource } from '../model/service'
import { mysqlDbRefusals, newRoleRefusals, orderRefusals, pgDbRefusals } from '../refusals'
import type { DatabaseCount } from './useCloudDatabaseCount'

/** A refusal that belongs to no field is told in the back end's own words, if it has any. */
const orderRefusal = (error: { code?: string; message?: string } | undefined, ofFields: RefusalTable<string>) =>
  error?.message
    ? new RefusalError(error, { ...serviceNameRefusals(), ...ofFields }, error.message)
    : new RefusalError(error, { ...orderRefusals(), ...serviceNameRefusals(), ...ofFields })

const refusalOf = {
  mysql: (reply: CreateServiceResponse) => orderRefusal(reply.mysql_error, mysqlDbRefusals()),
  postgresql: (reply: CreateServiceResponse) =>
    orderRefusal(reply.postgresql_error, { ...pgDbRefusals(), ...newRoleRefusals() }),
}

/** Every new database warns of a full disk. The order stands without that, too. */
async function createDatabaseAlertPolicy(service: Service) {
  const resource = getDatabaseServiceMonitorableResource(service)
  if (!CLOUD_DATABASE_FEATURES.monitoring || !service.id || !resource) return
  const rule = { metric: 'DISK_SPACE_AVAILABLE', comparator: 'LESSER', threshold: 3, duration: 'MIN_5' } as const
  try {
    await useCloudMonitoringStore().createPolicy({
      name: t('Меньше {0} ГБ на SSD ({1})', [rule.threshold, service.id]),
      alert: [{ ...rule, name: Object.values(rule).join('-') }],
      vps_uuid: [resource],
    })
  } catch (error) {
    console.error('Не удалось создать alert-политику для облачной БД', error) // ru only
  }
}

interface DatabaseOrder {
  engine: DatabaseEngine
  count: DatabaseCount
  request: () => CreateServiceRequest
  price: () => Cost
  reloadPrice: () => Promise<unknown>
}

export function useDatabaseOrder({ engine, count, request, price, reloadPrice }: DatabaseOrder) {
  const router = useRouter()
  const send = singleServiceOrder(CLOUD_DATABASE_TYPES, refusalOf[engine])

  return useCloudOrder({
    freeDaysAlert: () => t('Чтобы создать базу данных, необходимо <b>подтвердить отмену бесплатного периода</b>'),
    request,
    price,
    // Also with the offer the balance must hold the full price of a day.
    needed: () => ({ day: price().day ?? price().later }),
    async reloadPrice() {
      await Promise.all([reloadPrice(), ifSoon(count.loadDatabaseCount(), slowLine)])
      if (!count.isDatabaseCreationAllowed) throw createAbortError() // the form says so
    },
    // All of this is due even when the customer has left the page meanwhile.
    async send(ordered) {
      const service = await send(ordered)
      void createDatabaseAlertPolicy(service)
      const goal = count.existingDatabasesCount === 0 ? 'first-cloud-db-created' : 'cloud-db-created'
      GoalTracker.reachGoal(goal, { type: 'database', subtype: engine })
      return service
    },
    success: () => t('Запущено создание сервиса облачной базы данных'),
    accepted: (service) => router.push(databasePath(service)),
  })
}

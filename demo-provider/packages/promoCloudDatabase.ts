/** The offer of a cloud database for one rouble, into which those of the hosting move. */
import { Cloud1Ruble2022ServiceHttpClient } from '@/service-definitions/promo.v1'
import { customer } from '../account/customer'
import { databaseContents } from '../cloud/databases'
import { services } from '../cloud/services'
import { implement } from '../server/implement'

const gigabytes = { archive: 70, shop: 12, blog: 0.4 }

export default implement(Cloud1Ruble2022ServiceHttpClient, {
  init(_, world, call) {
    const { userNotice } = customer(world)
    if (userNotice.cloud1Ruble2022Promo !== null) call.fail(400)
    userNotice.cloud1Ruble2022Promo = 'activeFirst'
    return {}
  },
  getInfo: (_, { login }) => ({
    database: Object.entries(gigabytes).map(([name, size]) => ({
      name: `${login}_${name}`,
      size: String(Math.round(size * 2 ** 30)),
    })),
  }),
  // The databases move while the service is being made.
  getTransferingDb: (_, world) => ({
    database_uuid: services(world)
      .filter(({ id, status }) => status === 'CREATING' && databaseContents(world).get(id)?.mysqlDbs[1])
      .map(({ id }) => id),
  }),
})

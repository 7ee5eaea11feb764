/*
 * Defines MySQL as a kind of cloud service: its configurations, the services a world starts with,
 * and how an order is judged and paid. An order's data goes to create, which gives either a
 * refusal code or the facts of the new service. Create tests whether the promotion price can be
 * paid but takes no money; ordered does the charging. Both depend on the same notice of the
 * customer, which ordered may also switch on.
 */
import type { ServiceConfiguration } from '@/service-definitions/cloud.v1'
import type { MysqlDb } from '@/service-definitions/cloudDatabase.v1'
import { charge, customer } from '../../account/customer'
import type { World } from '../../server/world'
import { canAfford } from '../account'
import { areValidParams, databaseConfigurations } from '../databaseOffer'
import { databaseFields, isMysqlName, newDatabase, newMysqlDb, refuseMysqlPassword, resizeDatabase } from '../databases'
import { projectIds } from '../projects'
import { pinnedAt } from '../ranks'
import { newService, type ServiceKind } from '../serviceKind'

const configurations = databaseConfigurations(
  'mysql',
  [
    ['MYSQL84', '8.4'],
    ['MYSQL8', '8.0'],
    ['MYSQL5', '5.7'],
  ],
  23,
)
/**
 * Relies on the configurations coming in the order of the versions above, so a new version put at
 * the front moves all three names.
 */
const [newest, usual, oldest] = configurations

/** In roubles for three months, in the place of the price a day. */
const promotionPrice = 1
const isPromotionOn = (world: World) => Boolean(customer(world).userNotice.cloud1Ruble2022Promo)

/**
 * A function, so that each seeded service gets records of its own and a change to one does not
 * show in another.
 */
const shopDbs = () => [
  newMysqlDb('orders', 'Ord3rs!local', {
    description: 'Заказы и оплаты',
    size: '1288490188',
    access: [
      { host: 'localhost', password: 'Ord3rs!local' },
      { host: '198.51.100.24', password: 'Ord3rs!office' },
      { host: '%', password: 'Ord3rs!anywhere' },
    ],
  }),
  newMysqlDb('customers', 'Cust0mers&more', { size: '73400320', pma_password_saved: false }),
  newMysqlDb('sales_archive', '', { description: 'До 2024 года', size: '524288000', access: [] }),
]

export default {
  key: 'mysql',
  configurations,
  fields: databaseFields,
  seed(world) {
    // The facts are spread last and win over what newDatabase gives, as the zero prices of "trial"
    // do.
    const seeded = (name: string, configuration: ServiceConfiguration, age: number, mysqlDbs: MysqlDb[], facts = {}) =>
      newService(name, configuration, age, { ...newDatabase(world, configuration, { mysqlDbs }), ...facts })
    if (world.kind === 'databases')
      return [
        seeded('blog', usual, 20, [newMysqlDb('blog', 'Bl0g%secret')]),
        seeded('trial', usual, 3, [], { price_day: 0, price_month: 0 }),
        seeded('staging', newest, 60, shopDbs(), { status: 'STOPPED' }),
      ]
    return [
      seeded('shop-orders', newest, 160, shopDbs(), {
        description: 'Заказы и покупатели',
        project_id: projectIds.shop,
        ...pinnedAt('f'),
      }),
      seeded('old-forum', oldest, 700, [newMysqlDb('forum', 'F0rum*secret')], {
        status: 'SUSPENDED',
        status_details: 'SUSPENDED_SERVICE_MAINTENANCE',
        monitorable_resources: [],
      }),
    ]
  },
  create({ mysql_params, extra }, configuration, world) {
    const { db_name, access_password, param, save_pma_password } = mysql_params!
    if (!isMysqlName(db_name)) return 'INVALID_DB_NAME'
    if (!areValidParams('mysql', param)) return 'INVALID_CONFIG_PARAMS'
    const first = newMysqlDb(db_name, access_password, { pma_password_saved: save_pma_password })
    const moved: string[] = extra ? JSON.parse(extra)['transfer-db'] : []
    // The moved databases take the password of the first: db_name "main" with extra
    // {"transfer-db":["blog"]} gives "main" and "blog", both opened by access_password.
    const mysqlDbs = [first, ...moved.map((name) => newMysqlDb(name, access_password))]
    const refused = refuseMysqlPassword(access_password)
    if (refused) return refused
    const database = newDatabase(world, configuration, { param, mysqlDbs })
    if (!isPromotionOn(world)) return database
    // The single charge replaces the running price, hence both prices become zero.
    return canAfford(world, promotionPrice) ? { ...database, price_day: 0, price_month: 0 } : 'INSUFFICIENT_FUNDS'
  },
  ordered(_, { extra }, world) {
    if (isPromotionOn(world)) charge(world, promotionPrice)
    // Must follow the charge. Set earlier, the notice would make the very order that switches the
    // promotion on pay its price.
    if (extra) customer(world).userNotice.cloud1Ruble2022Promo = 'active'
  },
  reconfigured: resizeDatabase,
} satisfies ServiceKind

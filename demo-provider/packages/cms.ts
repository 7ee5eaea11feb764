/** The CMS installer: what stands on which site, and installations that take their time. */
import {
  CMS_ALREADY_REMOVED,
  InstallCmsErrorCode,
  LegacyCmsClient,
  type CmsEntry,
  type InstalledCmsRow,
} from '@/service-definitions/cms.legacy'
import { cmsCatalog, cmsSettings } from '../account/cmsCatalog'
import { customer } from '../account/customer'
import { addDatabase, databases, findDatabase } from '../account/databases'
import { domainsOf, findDomain, findSite, hosting, type HostedSite } from '../account/hosting'
import { implement } from '../server/implement'
import { startJob } from '../server/jobs'
import { nextId, worldState, type World } from '../server/world'

interface Installation {
  id: number
  site: HostedSite
  cms: CmsEntry
  version: string
  status: 'installing' | 'installed' | 'error'
  address: string
  database: string
  databasePassword: string
  admin: { login?: string; password?: string; email?: string }
}

const installMs = 15_000
const adminPath = '/admin/'
const completeText =
  'Сайт будет доступен по адресу <b>$1</b>.<br>База данных: <b>$2</b><br>Пароль базы данных: <b>$3</b>'

const findCms = (name: string) => cmsCatalog.find((cms) => cms.name === name)

const installations = worldState((world): Installation[] => {
  const { login } = world
  const earlier = [
    [`blog-${login}.example`, 'wordpress', 'blog', 'installed'],
    [`shop-${login}.example`, 'opencart', 'shop', 'installed'],
    ['forum', 'phpbb', 'test', 'error'],
  ] as const
  return earlier.flatMap(([name, cmsName, suffix, status]) => {
    const site = hosting(world).sites.find((own) => own.name === name)
    if (!site) return []
    const cms = findCms(cmsName)!
    const database = `${login}_${suffix}`
    return {
      id: nextId(),
      site,
      cms,
      version: cms.versions![0]!.version,
      status,
      address: domainsOf(world, site)[0]?.fqdn ?? '',
      database,
      databasePassword: findDatabase(world, database)?.accesses.get('localhost') ?? '',
      admin: { login: 'admin', password: 'Admin-2026', email: customer(world).contactEmail },
    }
  })
})

const rows = (world: World): InstalledCmsRow[] =>
  installations(world)
    .filter(({ site }) => findSite(world, site.id))
    .map(({ id, site, cms, version, status }) => ({
      id,
      site_id: site.id,
      path: `${site.name}/public_html`,
      domains: domainsOf(world, site).map(({ fqdn }) => fqdn),
      cms: { name: cms.name, name_display: cms.name_display, version },
      cp_url: adminPath,
      status,
    }))

const setting = (name_display: string, value?: string) => (value ? { name_display, value } : undefined)
const settingsOf = ({ address, site, database, databasePassword, admin }: Installation) => ({
  site_url: setting('Адрес сайта', address),
  site_path: setting('Директория', `${site.name}/public_html`),
  dbname: setting('Имя базы данных', database),
  dbpassword: setting('Пароль базы данных', databasePassword),
  admin_login: setting('Логин администратора', admin.login),
  admin_password: setting('Пароль администратора', admin.password),
  admin_email: setting('E-mail администратора', admin.email),
})

function freeSuffix(world: World) {
  let number = 1
  while (findDatabase(world, `${world.login}_c${number}`)) number++
  return `c${number}`
}

const databaseRefusals: Record<string, number> = {
  DB_LIMIT_EXCEEDED: InstallCmsErrorCode.DbLimitExceeded,
  DB_ALREADY_EXISTS: InstallCmsErrorCode.DbAlreadyExist,
  INVALID_SEQUENCE_IN_PASSWORD: InstallCmsErrorCode.DbPasswordContainUserName,
  INVALID_PASSWORD: InstallCmsErrorCode.DbPasswordInvalid,
  PASSWORD_TOO_WEAK: InstallCmsErrorCode.DbPasswordInvalid,
}

export default implement(LegacyCmsClient, {
  getSitesCms: (_, world) => ({ installed: rows(world) }),
  getCmsToInstall: () => ({ cms_to_install: cmsCatalog, settings: cmsSettings, sites_domains: [] }),
  getInstalledCmsInfo({ install_id }, world, call) {
    const own = installations(world).find(({ id }) => String(id) === install_id) ?? call.fail(404)
    const { name, name_display, cms_desc, cms_url } = own.cms
    const texts = { name, name_display, cms_desc, cms_url, complete_text: completeText }
    return { ...texts, cp_url: adminPath, settings: settingsOf(own) }
  },
  // A new site holds the provider's two stub files.
  checkSiteFiles: ({ site_id }, world) =>
    ['landing', 'docs'].includes(findSite(world, site_id)?.name ?? '')
      ? { count: 3, size: 1_540 }
      : { count: 2, size: 8 },
  installCms({ cms_name, version, site_id, site_url, io, db_suffix, db_passwd }, world, call) {
    const cms = findCms(cms_name)
    const site = findSite(world, site_id)
    const domain = findDomain(world, site_url)
    const isOffered = cms?.versions?.some((own) => own.version === version && own.is_buy_only === '0')
    const isTaken = installations(world).some((own) => own.site === site)
    if (!cms || !isOffered || !site || isTaken || domain?.siteId !== site.id) return call.fail(400)

    const databasePassword = db_passwd || `Db-${nextId()}-key`
    const database = addDatabase(
      world,
      `${world.login}_${db_suffix || freeSuffix(world)}`,
      databasePassword,
      cms.name_display,
    )
    if (typeof database === 'string') return { mysql_error: databaseRefusals[database] ?? 0 }

    const own: Installation = {
      id: nextId(),
      site,
      cms,
      version,
      status: 'installing',
      address: domain.fqdn,
      database: database.name,
      databasePassword,
      admin: { login: io?.admin_login, password: io?.admin_password, email: io?.admin_email },
    }
    installations(world).push(own)
    startJob(world, installMs, () => (own.status = 'installed'))
    return { sites_cms: { installed: rows(world) }, complete_text: completeText, info: { settings: settingsOf(own) } }
  },
  deleteCms({ install_id, remove_db }, world) {
    const all = installations(world)
    const place = all.findIndex(({ id }) => String(id) === install_id)
    if (place < 0) return { error_code: CMS_ALREADY_REMOVED }
    const database = findDatabase(world, all.splice(place, 1)[0]!.database)
    if (database && remove_db === 'true') databases(world).splice(databases(world).indexOf(database), 1)
    return {}
  },
})

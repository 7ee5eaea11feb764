/** Every page of the panel, section by section, and the way to open each against the demo provider. */
import type { Page } from '@playwright/test'
import type { AccountKind } from '../demo-provider/server/world'

interface Section {
  /** Divided by spaces. `{login}` is the account; a `:name` met for the first time is taken from a link of the page before. */
  pages: string
  kind?: AccountKind
  /** For the `:name`s to which no link leads. */
  values?: (page: Page) => Promise<Record<string, string>>
}

export const sections: Record<string, Section> = {
  account: {
    pages: `/main /services /multiaccounts /feedback /settings/appearance /settings/history/actions /settings/history/stats
      /settings/info/agreement /settings/info/contacts /settings/security/api /settings/security/auth /settings/security/ip`,
  },
  organisation: { kind: 'company', pages: '/settings/info/contract /payout/bill' },
  'free hosting': { kind: 'free', pages: '/switchtopaid' },
  money: {
    pages: `/pay /pay/:country/type/:type /pay/fail /pay/success /pay/history
      /document/digital /document/papers/list /document/papers/history`,
  },
  support: { pages: '/support /support/:ticket /support/moves' },
  hosting: {
    pages: `/sites /sites/ip /cms /ftp /mysql /backup /backup/manual /backup/history /log/web /log/ftp
      /crontab/master /crontab/manual /crontab/jobs /info/load /info/account /info/server /server/info /server/stats`,
  },
  mail: {
    pages: `/mail /mail/:domain /mail/orders@shop-{login}.example/settings
      /mail/orders@shop-{login}.example/synchronization`,
  },
  domains: {
    pages: `/domains /domains/studio-{login}.ru/ssl /domains/studio-{login}.ru/ssl/install /domains/administrator
      /domains/register /domains/transfer-zorun /domains/esia/bind/bind-own /dns`,
  },
  'add-ons': {
    pages: `/cloudservices /cloudservices/redis /cloudservices/memcached /cloudservices/tarantool
      /cloudservices/sphinx/indexing /cloudservices/sphinx/searchd
      /cloudservices/imunify/antivirus /cloudservices/imunify/aibolit /cloudservices/imunify/:site/reports`,
  },
  'search tools': {
    pages: `/cloudservices/sitemap /cloudservices/sitemap/history /cloudservices/sitemap/plans
      /cloudservices/rank-tracker /cloudservices/rank-tracker/plans
      /cloudservices/rank-tracker/domains /cloudservices/rank-tracker/domains/:tracked
      /cloudservices/rank-tracker/domains/competitors /cloudservices/rank-tracker/domains/competitors/1
      /cloudservices/site-analyzer /cloudservices/site-analyzer/plans /cloudservices/site-analyzer/history
      /cloudservices/site-analyzer/history/12 /cloudservices/site-analyzer/history/12/48
      /cloudservices/site-analyzer/history/12/48/:analysis`,
  },
  partners: {
    pages: `/partnership /promo /partners/clients/list /partners/clients/transactions/:client
      /partners/clients/transactions /partners/sites /partners/stats/details /partners/stats/graphs
      /payout/self /payout/account /payout/yandex /new-year-2025/rating /new-year-2025/partners`,
  },
  'cloud console': {
    pages: `/cloud/create /cloud/projects/list /cloud/projects/:project /cloud/monitoring /cloud/network
      /cloud/network-drives/list /cloud/network-drives/create /cloud/ai /cloud/ai/api-keys /cloud/ai/playground`,
  },
  'cloud servers': {
    pages: `/cloud/servers/list /cloud/servers/:server /cloud/servers/:server/settings /cloud/servers/:server/stats
      /cloud/servers/create /cloud/servers/create/marketplace`,
  },
  'ordering and changing a cluster': {
    kind: 'developer',
    pages: `/cloud/k8s/create /cloud/k8s/list/production/settings /cloud/k8s/list/production/settings/groups/create
      /cloud/k8s/list/production/settings/groups/main`,
  },
  'what a cluster holds': {
    pages: `/cloud/k8s/list/production/settings/groups /cloud/k8s/list/production/settings/addons
      /cloud/k8s/list/production/stats /cloud/k8s/list/production/balancers /cloud/k8s/list/production/disks`,
  },
  'cloud copies': {
    pages: `/cloud/backup /cloud/backup/:server/:copy /cloud/backup/history /cloud/backup/snapshots
      /cloud/servers/create/snapshot/:snapshot /cloud/images /cloud/servers/create/image/7`,
    // Only a dialog leads to the order from a snapshot.
    async values(page) {
      const { snapshot } = (await (await page.request.get('/v1/vps/snapshot')).json()) as { snapshot: { id: string }[] }
      return { snapshot: snapshot[0]!.id }
    },
  },
  'cloud databases': {
    pages: `/cloud/databases /cloud/databases/:database /cloud/databases/:database/manage
      /cloud/databases/:database/settings /cloud/databases/:database/stats /cloud/databases/create`,
  },
  kubernetes: { pages: '/cloud/k8s/list /cloud/k8s/list/production' },
  'container registry': {
    pages: `/cloud/registry/list /cloud/registry/list/:registry /cloud/registry/list/:registry/repository/team/frontend
      /cloud/registry/list/:registry/tokens /cloud/registry/list/:registry/settings /cloud/registry/list/:registry/stats
      /cloud/registry/create`,
    // The first of the list is another, without such a repository.
    values: async () => ({ registry: '3f9a1c52-7b1e-4d0a-9c35-1a2b3c4d5e01' }),
  },
  'cloud storage': {
    pages: `/cloud/s3 /cloud/s3/documents /cloud/s3/documents/files /cloud/s3/documents/settings /cloud/s3/documents/stats
      /cloud/s3/create /cloud/cdn /cloud/cdn/list/:cdn /cloud/cdn/list/:cdn/settings /cloud/cdn/list/:cdn/stats
      /cloud/cdn/create`,
  },
  'load balancers': {
    pages: `/cloud/lb/list /cloud/lb/list/:balancer /cloud/lb/list/:balancer/stats
      /cloud/lb/list/:balancer/groups/create /cloud/lb/create`,
  },
}

export const pathsOf = ({ pages }: Section) => pages.trim().split(/\s+/)

const allPaths = new Set(Object.values(sections).flatMap(pathsOf))

/** The section's addresses. Each is to be opened before the next is asked for, which may stand on it as a link. */
export async function* addressesOf(section: Section, page: Page, login: string) {
  const values = (await section.values?.(page)) ?? {}
  const filled = (path: string) => path.replace(/:(\w+)/g, (name, key: string) => values[key] ?? name)

  for (const path of pathsOf(section).map((path) => path.replace('{login}', login))) {
    if (filled(path).includes(':')) {
      const { source } = new RegExp(`^${filled(path).replace(/:(\w+)/g, '(?<$1>[^/]+)')}$`)
      const link = await page.waitForFunction(
        ({ source, fixed }) =>
          [...document.querySelectorAll<HTMLAnchorElement>('main a[href]')]
            .map(({ pathname }) => pathname)
            .find((pathname) => new RegExp(source).test(pathname) && !fixed.includes(pathname)),
        { source, fixed: [...allPaths] },
      )
      Object.assign(values, new RegExp(source).exec((await link.jsonValue())!)!.groups)
    }
    yield filled(path)
  }
}

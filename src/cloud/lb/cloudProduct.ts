/** What the cloud console knows of balancers. */
import {
  balancerPath,
  billedGroup,
  changesByEvent,
  cloudEntity,
  type CloudProduct,
  type EntityKind,
  projectEntry,
  type ProjectSource,
} from '@/cloud/console'
import { allOf, equals, oneOf, search } from '@/core/listLanguage'
import { accept } from '@/core/errors/refusals'
import { t } from '@/core/text/i18n'
import type { Balancer } from '@/service-definitions/lb.v1'
import type { RequestOptions } from '@/service-definitions/request'
import { useLbStore } from './lbStore'
import { badgeOf, balancerPicture } from './model/balancer'

const icon = 'Branch-20-outlined'
const client = () => useLbStore().api.balancer

const balancerEntity = (balancer: Balancer) =>
  cloudEntity(balancer, { type: 'LB', icon, badge: badgeOf(balancer), href: balancerPath(balancer) })

async function list(filter: string, options?: RequestOptions) {
  const { data } = await client().getBalancerList({ filter, sort: 'display_rank.pin' }, options)
  return (data?.balancer ?? []).map(balancerEntity)
}

const kind: EntityKind = {
  type: 'LB',
  busTopic: 'lb',
  changeOf: changesByEvent('cloud.lb.balancer'),
  listPinned: (options) => list(equals('ui_pinned', true), options),
  find: async (id, options) => (await list(equals('id', id), options))[0],
  async setPinned(balancer_id, pinned, after_rank) {
    await client().changePinned({ balancer_id, pinned, after_rank })
  },
  pinnedText: () => t('Балансировщик успешно закреплен'),
  unpinnedText: () => t('Балансировщик успешно откреплен'),
  updateRank: (balancer_id, update) =>
    accept(accept(client().updateBalancerDisplayRank({ balancer_id, ...update }), 'data'), 'display_rank'),
  moveToProject: (balancer_id, project_id) => accept(client().bindProject({ balancer_id, project_id }), 'success'),
}

const inProjects: ProjectSource = {
  key: 'lb',
  filterTitle: () => t('Балансировщики'),
  countIcon: icon,
  countText: (count) => t('Балансировщик|Балансировщика|Балансировщиков', count),
  async list({ projectId, offset, limit, sort: { key, order }, search: text = '', regions = [] }, options) {
    const filter = allOf(
      equals('project_id', projectId),
      search(['name', 'description', 'ip'], text),
      oneOf('region', regions),
    )
    const sort = `${key === 'display_name' ? 'name' : key} ${order}`
    const { data } = await client().getBalancerList({ offset, limit, filter, sort }, options)
    return { items: (data?.balancer ?? []).map(projectEntry), totalCount: data?.total ?? 0 }
  },
  loadCard: () => import('./list/CloudProjectsCommonCloudLbCard.vue'),
}

export const balancersProduct: CloudProduct = {
  kind,
  inProjects,
  createEntry: () => ({
    title: t('Балансировщик нагрузки'),
    description: t('Распределяет трафик между серверами'),
    icon,
    path: '/cloud/lb/create',
    order: 70,
  }),
  async loadBilledGroups(options) {
    const items = (await useLbStore().getBalancerList(options)).map((balancer) => ({
      name: balancer.name ?? '',
      totalRate: Number(balancer.price_day) || 0,
      dateOrder: balancer.created_at,
      link: balancerPath(balancer),
      icon2x: balancerPicture,
      badge: badgeOf(balancer),
    }))
    return [billedGroup(t('Балансировщики нагрузки'), items)]
  },
}

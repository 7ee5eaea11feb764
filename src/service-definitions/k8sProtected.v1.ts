import type { RankReply, RankUpdate } from './cloudProtected.v1'
import { defineService, get, post, type Empty } from './defineService'

export class ClusterServiceHttpClient extends defineService('zorun.k8sProtected.v1.cluster.ClusterServiceHttpClient', {
  updateClusterDisplayRank: post<RankUpdate & { cluster_id: string }, RankReply>(
    '/v1/k8s-protected/clusters/{cluster_id}/display-rank',
  ),
  getClustersCount: get<Empty, { count?: number | string }>('/v1/k8s-protected/clusters/count'),
}) {}

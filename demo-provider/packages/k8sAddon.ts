/** The add-ons of clusters. "Mesh" never installs; "production" starts with a broken and a waiting one. */
import { AddonServiceHttpClient, type AddonInfo, type AddonStatus, type OfAddon } from '@/service-definitions/k8s.v1'
import { findCluster, provisioningTime, withCluster, type StoredCluster } from '../cloud/k8s/clusters'
import { implement } from '../server/implement'
import { startJob, type Job } from '../server/jobs'
import { sendEvent } from '../server/live'
import { worldState, type World } from '../server/world'

/**
 * Fills in an entry of the catalogue. `meta` is spread last, so an add-on can replace a default,
 * as Monitoring does with its three images, or add a field such as `preinstalled`.
 */
function offered(
  display_name: string,
  colour: string,
  description: string,
  description_en: string,
  meta: AddonInfo['meta'] = {},
) {
  // `Cluster DNS` becomes `cluster-dns`. The name is part of the key in `installations` and is
  // what requests send, so renaming an add-on cuts it off from its stored state.
  const name = display_name.toLowerCase().replace(' ', '-')
  return {
    name,
    display_name,
    version: '1.12.3',
    meta: {
      icon_link: `/files/software/${colour}/${display_name[0]}`,
      description,
      description_en,
      docker_image: [`addons/${name}`],
      docker_image_version: ['v1.12.3'],
      official_url: `https://${name}.example`,
      docs_url: `https://${name}.example/docs`,
      ...meta,
    },
  }
}

/**
 * Shared by all worlds and never changed; `addonsOf` puts the status of a cluster into copies of
 * these entries.
 */
const catalogue = [
  offered(
    'Ingress',
    '2e7d32',
    'Принимает HTTP- и HTTPS-запросы извне и направляет их сервисам кластера по правилам, которые вы описываете в манифестах.',
    'Takes HTTP and HTTPS requests from outside and routes them to the services of the cluster by the rules in your manifests.',
    {
      tooltip_text: 'Создает балансировщик нагрузки',
      tooltip_text_en: 'Creates a load balancer',
    },
  ),
  offered('Certificates', '1565c0', 'Выпускает и продлевает TLS-сертификаты.', 'Issues and renews TLS certificates.'),
  offered('Cluster DNS', '6a1b9a', 'Позволяет находить сервисы по именам.', 'Lets services be found by name.', {
    preinstalled: true,
  }),
  offered('Monitoring', 'e65100', 'Собирает метрики нод и подов.', 'Collects the metrics of nodes and pods.', {
    docker_image: ['addons/exporter', 'addons/collector', 'addons/dashboards'],
    docker_image_version: ['v1.9.0', 'v1.30.2', '11.4.0'],
  }),
  offered('Logs', '00695c', 'Хранит журналы контейнеров.', 'Keeps the logs of containers.'),
  offered('Backups', '455a64', 'Создает копии ресурсов кластера.', 'Backs up the resources of the cluster.'),
  offered('Mesh', 'ad1457', 'Шифрует трафик между сервисами.', 'Encrypts the traffic between services.'),
  offered('Gateway', '4527a0', 'Маршрутизирует трафик через Gateway API.', 'Routes traffic through the Gateway API.', {
    k8s_min_version: '1.31',
  }),
]

/**
 * `job` is set only while `begin` has work under way. The seeded PENDING entry has none, so it
 * stays as it is until a request replaces it.
 */
interface Installation {
  status: AddonStatus
  job?: Job
}
/** By "<cluster id>/<name>". */
const installations = worldState(
  () =>
    new Map<string, Installation>([
      ['k8s-production/ingress', { status: 'INSTALLED' }],
      ['k8s-production/monitoring', { status: 'ERROR' }],
      ['k8s-production/logs', { status: 'PENDING' }],
    ]),
)

const addonsOf = (world: World, { id, version = '' }: StoredCluster): AddonInfo[] =>
  catalogue.map((addon) => {
    // Preinstalled add-ons count as installed in every cluster and need no entry in the map.
    const status = addon.meta.preinstalled ? 'INSTALLED' : installations(world).get(`${id}/${addon.name}`)?.status
    // The numeric comparison puts 1.9 before 1.31, which plain text order would not. Without a
    // minimum the empty string is compared, and any version passes.
    const isCompatible = version.localeCompare(addon.meta.k8s_min_version ?? '', 'en', { numeric: true }) >= 0
    // Any entry counts as installed, even one that is failed, waiting or being removed. That is
    // why a broken add-on can be installed again or deleted.
    return { ...addon, status: status ?? 'UNKNOWN', is_installed: !!status, is_k8s_version_compatible: isCompatible }
  })

const announce = (world: World, change: string, request: OfAddon) =>
  sendEvent(world, `cloud.k8s.addon.${change}`, request)

/** Takes the place of what was being done to the add-on. Without an `outcome` it is gone in the end. */
function begin(world: World, request: OfAddon, status: AddonStatus, outcome?: AddonStatus) {
  const [all, key] = [installations(world), `${request.cluster_id}/${request.name}`]
  // Without this, an installation begun before a removal could still finish and write its own
  // status over the newer one.
  all.get(key)?.job?.cancel()
  const job = startJob(world, provisioningTime, () => {
    // The entry is replaced by one without a job, as there is nothing left to cancel.
    if (outcome) all.set(key, { status: outcome })
    else all.delete(key)
    announce(world, outcome ? 'installed' : 'deleted', request)
  })
  // Comes after `startJob` because the entry holds the job. The job must therefore not run at
  // once, or its outcome would be overwritten here.
  all.set(key, { status, job })
}

const findAddon = (world: World, cluster: StoredCluster, { name }: OfAddon) =>
  addonsOf(world, cluster).find((addon) => addon.name === name)

export default implement(AddonServiceHttpClient, {
  getAvailableAddons({ cluster_id }, world) {
    const cluster = findCluster(world, cluster_id)
    // An unknown cluster gets an empty list, not an error.
    return { addon: cluster ? addonsOf(world, cluster) : [] }
  },
  installAddon: withCluster((cluster, request: OfAddon, world) => {
    // A copy made before `begin` changes the map, so `is_installed` still tells below whether this
    // is a first installation or a repeated one.
    const addon = findAddon(world, cluster, request)
    // Covers both a name that is not in the catalogue and a cluster whose version is too old.
    if (!addon?.is_k8s_version_compatible) return { error: { code: 'INTERNAL_ERROR' } }
    if (addon.meta?.preinstalled) return { error: { code: 'CANNOT_INSTALL_PREINSTALLED' } }
    begin(world, request, 'INSTALLING', addon.name === 'mesh' ? 'ERROR' : 'INSTALLED')
    announce(world, addon.is_installed ? 'reinstalled' : 'created', request)
    return {}
  }),
  deleteAddon: withCluster((cluster, request: OfAddon, world) => {
    const addon = findAddon(world, cluster, request)
    if (!addon?.is_installed) return { error: { code: 'INTERNAL_ERROR' } }
    if (addon.meta?.preinstalled) return { error: { code: 'CANNOT_DELETE_PREINSTALLED' } }
    // With no outcome given, the entry disappears when the job ends, and only then is `deleted`
    // announced.
    begin(world, request, 'REMOVING')
    return {}
  }),
})

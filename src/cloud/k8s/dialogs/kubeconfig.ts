import { parseAddress, webAddress } from '@/core/links/addresses'
import { isNative } from '@/core/native/native'
import { t } from '@/core/text/i18n'
import { apiOrigin } from '@/core/transport/apiSettings'
import type { ClusterInfo } from '@/service-definitions/k8s.v1'
import { useMobileFileDownloader } from '@/uikit/browser/downloads'
import { showNotification } from '@/uikit/feedback/notifications'
import { getClusterKubeconfigName } from '../model/cluster'
import { getClusterStatus } from '../model/statuses'

export const kubeconfigName = (cluster: ClusterInfo) => getClusterKubeconfigName(cluster) ?? 'kubeconfig.yaml'

const isOfApi = (url: URL) => url.origin === new URL(apiOrigin()).origin

/** Attributes of what downloads the file: a link in a browser, a button in the phone app. None while there is no file. */
export function kubeconfigDownload(cluster: ClusterInfo) {
  const address = cluster.kubeconfig && webAddress(parseAddress(cluster.kubeconfig, apiOrigin())?.href)
  if (!address || getClusterStatus(cluster).value === 'provisioning') return undefined
  if (isNative()) return { onClick: () => useMobileFileDownloader(address, kubeconfigName(cluster), isOfApi) }
  const onClick = () => showNotification({ type: 'success', message: t('kubeconfig скачивается') })
  // Browsers ignore `download` for other origins: in a new tab an error page doesn't replace the panel.
  return { href: address, download: '', target: '_blank', rel: 'noopener', onClick }
}

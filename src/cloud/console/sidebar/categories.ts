/*
 * Builds the catalogue of the sidebar's categories, each with its title, icon, address and group.
 * Two small helpers fill in the group, so the table itself need not repeat it. The catalogue is a
 * function, not a constant: titles are translated when it is called, and each call gives a fresh
 * object.
 */
import { t } from '@/core/text/i18n'

interface SidebarCategory {
  title: string
  icon: string
  /**
   * A path within the site; it identifies nothing, as pins refer to the record's key.
   */
  href: string
  group: 'services' | 'management'
}

/**
 * Arguments go by position and are all strings, so a swapped pair would still compile.
 */
const service = (title: string, icon: string, href: string): SidebarCategory => ({
  title,
  icon,
  href,
  group: 'services',
})
const tool = (title: string, icon: string, href: string): SidebarCategory => ({
  title,
  icon,
  href,
  group: 'management',
})

/** By the key under which the back end keeps a category's pin. One whose `href` leads to no open page is not shown. */
export const sidebarCategories = (): Record<string, SidebarCategory> => ({
  projects: tool(t('Проекты'), 'projects-20-outlined', '/cloud/projects'),
  servers: service(t('Виртуальные серверы'), 'vps-20-outlined', '/cloud/servers'),
  images: service(t('Образы'), 'img-20-outlined', '/cloud/images'),
  s3: service(t('Объектное хранилище'), 's3-20-outlined', '/cloud/s3'),
  databases: service(t('Облачные БД'), 'cloudDatabase-20-outlined', '/cloud/databases'),
  networkDrives: service(t('Сетевые диски'), 'folderLinked-20-outlined', '/cloud/network-drives'),
  network: tool(t('Настройки сети'), 'network-20-outlined', '/cloud/network'),
  cdn: service('CDN', 'cdn-20-outlined', '/cloud/cdn'),
  k8s: service('Kubernetes', 'kuber-20-outlined', '/cloud/k8s'),
  lb: service(t('Балансировщики нагрузки'), 'Branch-20-outlined', '/cloud/lb'),
  registry: service(t('Реестр контейнеров'), 'layer-20-outlined', '/cloud/registry'),
  monitoring: tool(t('Мониторинг'), 'monitoring-20-outlined', '/cloud/monitoring'),
  backup: tool(t('Бэкапы'), 'arrowUndo-20-outlined', '/cloud/backup'),
  ai: service(t('ИИ-шлюз'), 'brainCircuit-20-outlined', '/cloud/ai'),
})

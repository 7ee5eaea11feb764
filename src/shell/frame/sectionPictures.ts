/** The picture of a section, by the first segment of its path: on its tile and at the top of its sidebar. */
const pictures: Record<string, string> = {
  fm: 'fileList-16-outlined',
  ftp: 'folderLinked-20-outlined',
  sites: 'globe-20-outlined',
  mysql: 'cloudDatabase-20-outlined',
  cms: 'install-16-outlined',
  domains: 'domainZone-24-outlined',
  dns: 'dns-24-outlined',
  backup: 'backup-16-outlined',
  crontab: 'taskList-20-outlined',
  mail: 'mail-20-outlined',
  cloudservices: 'layer-20-outlined',
  server: 'vps-20-outlined',
  log: 'document-16-outlined',
  info: 'chart-20-outlined',
  support: 'faq-24-outlined',
  pay: 'walletCreditCard-24-outlined',
  services: 'service-24-outlined',
  document: 'documentFilledBriefcase-24-outlined',
  settings: 'settings-24-outlined',
  multiaccounts: 'projects-20-outlined',
  partnership: 'partnership-24-outlined',
  partners: 'group-16-outlined',
  payout: 'wallet-16-outlined',
  promo: 'img-20-outlined',
  'new-year-2025': 'gift-24-outlined',
  switchtopaid: 'hosting-24-outlined',
}

export const sectionPicture = (path: string) =>
  pictures[path.split('/').find(Boolean) ?? ''] ?? 'appGeneric-20-outlined'

import { t } from '@/core/text/i18n'

/** Where common systems keep the details of their database connection. Each path is a line. */
export function cmsSettingsFiles(): { name: string; icon?: string; paths: string[] }[] {
  const key = t('КЛЮЧ_БАЗЫ_ДАННЫХ')
  return [
    { name: 'Wordpress', icon: 'wordpress-16-filled', paths: ['/wp-config.php'] },
    { name: 'Joomla', icon: 'joomla-16-filled', paths: ['/configuration.php'] },
    {
      name: 'MODx',
      icon: 'modx-16-filled',
      paths: [`/core/config/config.inc.php ${t('либо')} /manager/includes/config.inc.php`],
    },
    { name: 'PHPShop', icon: 'phpshopCms-24-filled', paths: ['/phpshop/inc/config.ini'] },
    { name: '1C-Bitrix', icon: 'bitrixCms-24-filled', paths: ['/bitrix/php_interface/dbconn.php'] },
    { name: 'Drupal', icon: 'drupal-16-filled', paths: ['/sites/default/settings.php'] },
    { name: 'DLE', paths: ['/engine/data/dbconfig.php'] },
    { name: 'HostCMS', paths: ['/hostcmsfiles/config_db.php'] },
    { name: 'InstantCMS', paths: ['/includes/config.inc.php'] },
    { name: 'Amiro', icon: 'amiroCms-24-filled', paths: ['/_local/config.ini.php'] },
    { name: 'vBulletin', icon: 'vbulletin-16-filled', paths: ['/include/config.php'] },
    {
      name: 'WebAsyst',
      paths: [`/kernel/wbs.xml/dblist/${key}.xml`, `/temp/scdb/.settings.${key}`, `(${t('кэш ключа, можно удалить')})`],
    },
    { name: 'Magento', icon: 'magento-16-filled', paths: ['/app/etc/local.xml'] },
    { name: 'Invision Power Board', paths: ['/conf_global.php'] },
    { name: 'OpenCart', icon: 'opencartCms-24-filled', paths: ['/admin/config.php', '/config.php'] },
  ]
}

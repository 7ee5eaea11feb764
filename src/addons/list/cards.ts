import { t } from '@/core/text/i18n'
import type { CloudserviceType } from './cloudserviceTypes'

const card = (title: string, description: string, picture: string, query = '') => ({
  title,
  description,
  query,
  picture: `/assets/img/cloudservices/${picture}.png`,
})

export const cardOf = (type: CloudserviceType) =>
  ({
    imunify: card(
      t('Защита от вирусов'),
      t('Сервисы для поиска вирусов и вредоносных скриптов на ваших сайтах.'),
      'revisium/revisium',
    ),
    memcached: card('Memcached', t('Сервис кеширования данных в оперативной памяти'), 'memcached/memcached'),
    tarantool: card(
      'Tarantool',
      t('NoSQL хранилище — все данные и индексы хранятся в оперативной памяти'),
      'tarantool/tarantool-logo@2x',
    ),
    redis: card('Redis', t('Высокопроизводительное распределённое хранилище данных'), 'redis/redis'),
    sphinx: card('Sphinx', t('Система полнотекстового поиска, отличающаяся высокой скоростью работы'), 'sphinx/sphinx'),
    sitemap: card(
      'Sitemap',
      t('Сервис создания XML-карты сайта для улучшения индексации поисковыми системами'),
      'sitemap/sitemap-logo',
    ),
    'site-analyzer': card(
      t('Анализ сайта'),
      t('Сервис, который помогает сделать ваш сайт заметным в поисковиках и нейросетях'),
      'seo-analyzer/seo-analizer',
      '?openSites=1',
    ),
    'rank-tracker': card(
      t('Отслеживание позиций сайтов'),
      t('Инструмент для отслеживания позиций вашего сайта в поисковых системах.'),
      'serp/serp-logo',
      '?openSites=1',
    ),
  })[type]

import { t } from '@/core/text/i18n'

export const wpPlugins = () => [
  {
    title: 'Elementor',
    name: 'elementor',
    version: '2.9.14',
    icon: '/assets/img/cloud/common/elementor.png',
    description: t(
      'Elementor - это простой и многофункциональный визуальный конструктор страниц.<br><br>Благодаря Elementor вы сможете буквально за минуты создавать страницы практически любой сложности с помощью готовых элементов с множеством настроек.',
    ),
  },
  {
    title: 'Yoast SEO',
    name: 'wordpress-seo',
    version: '14.6.1',
    icon: '/assets/img/cloud/common/yoast.png',
    description: t('Yoast SEO — Этот WordPress SEO плагин поможет вам в поисковой оптимизации.'),
  },
]

/** The installer reads a JSON list written with single quotes. */
export const WpPluginListCodec = {
  serialize: (names: string[]) => (names.length ? JSON.stringify(names).replaceAll('"', "'") : ''),
  deserialize(text: string): string[] {
    try {
      const names: unknown = JSON.parse(text.replaceAll("'", '"'))
      return Array.isArray(names) ? names : []
    } catch {
      return []
    }
  },
}

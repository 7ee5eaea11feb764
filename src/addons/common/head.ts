import { t } from '@/core/text/i18n'
import { useSectionHead } from '@/shell/frame/sectionHead'

export const useCloudservicesHead = () =>
  useSectionHead(() => ({
    title: t('Сервисы'),
    description: t(
      'Управляйте выделенными сервисами Sphinx, Memcached, Redis и Tarantool через панель управления Zorun. Простое развертывание для оптимальной работы веб-приложений.',
    ),
  }))

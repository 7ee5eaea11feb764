import { t } from '@/core/text/i18n'

/** Stands wherever nodes are removed or made anew. */
export const nodeDataText = () => t('Данные, которые хранятся на удаляемых и пересоздаваемых нодах, будут стёрты.')

/** Places for banners, each with what the people who fill them read about it. */
export const bannerSlots = {
  critical: {
    slotName: 'banner-system-critical',
    slotDescription:
      'Основная баннерная система, критичные системные баннеры, которые должны показываться первыми и могут уменьшать лимит остальных баннеров, максимум 3 баннера.', // ru only
  },
  notice: {
    slotName: 'banner-system-notice',
    slotDescription:
      'Основная баннерная система, обычные системные уведомления и предупреждения, которые показываются после блокирующих баннеров.', // ru only
  },
  promo: {
    slotName: 'banner-system-promo',
    slotDescription:
      'Основная баннерная система, промо-баннеры и маркетинговые предложения, которые показываются после системных уведомлений и ограничиваются одним баннером.', // ru only
  },
  news: {
    slotName: 'news',
    slotDescription: 'Общий слот для глобальных новостей, которые показываются в верхней плашке панели над header.', // ru only
  },
  belowHeader: {
    slotName: 'panel-below-header',
    slotDescription: 'Уведомление под шапкой на всех страницах панели после входа.', // ru only
  },
}

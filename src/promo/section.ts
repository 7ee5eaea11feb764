/*
 * Declares the rating pages, the dialogs that banners can open and the doors to the single offers.
 * Pages and dialogs are wrapped together with the texts of their own campaign, so this section has
 * no common texts.
 */
import { defineSection, withTexts } from '@/shell/sections/defineSection'

// Each campaign brings its own texts, so that nobody loads those of one that he doesn't see.
const ratingTexts = () => import('./rating/en.json')
/**
 * Both tabs use this one loader and differ only in the ranking prop, whose values are the names
 * that rankingOf accepts.
 */
const ranking = withTexts(() => import('./rating/NewYear2025Ranking.vue'), ratingTexts)

export default defineSection({
  routes: [
    {
      path: '/new-year-2025',
      component: withTexts(() => import('./rating/NewYear2025Index.vue'), ratingTexts),
      meta: { keepsScroll: true },
      children: [
        { path: '', redirect: '/new-year-2025/rating' },
        { path: 'rating', name: 'new-year-2025-index-rating', component: ranking, props: { ranking: 'hosting' } },
        { path: 'partners', name: 'new-year-2025-index-partners', component: ranking, props: { ranking: 'partner' } },
      ],
    },
  ],
  bannerDialogs: {
    openFreeHostingPromoModal: withTexts(
      () => import('./freeHosting/IndexCommonFreeHostingPromoModal.vue'),
      () => import('./freeHosting/en.json'),
    ),
    openNewYearPromoModal: withTexts(
      () => import('./quest/IndexCommonNy2027Modal.vue'),
      () => import('./quest/en.json'),
    ),
  },
  doors: {
    // The three doors import the same small module; the code of each banner stays behind a further
    // import inside it.
    newYear2026Banner: async () => (await import('./banners/offers')).NewYear2026Offer,
    serverAdministrationOffer: async () => (await import('./banners/offers')).ServerAdministrationOffer,
    cloudDatabaseOffer: async () => (await import('./banners/offers')).CloudDatabaseOffer,
  },
})

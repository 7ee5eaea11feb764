/*
 * Serves the panel's banners and remembers how each customer dealt with them. The list is one
 * constant, handed out whole with its conditions as text, and nothing here evaluates them. What
 * differs between customers is kept per world: hit counts the views and closeBanner collects the
 * closed ids. Then getActiveBanners sets that history against the list and returns what is still
 * open. The two services share the history, so a view reported through the open one shows up in
 * the customer's own.
 */
import {
  BannerServiceHttpClient,
  CustomerBannerServiceHttpClient,
  type Banner,
} from '@/service-definitions/promoManager.v1'
import { implement, implementOpen } from '../server/implement'
import { worldState } from '../server/world'

/**
 * A banner takes a list of slots, while each one here has a single slot whose id and name are the
 * same.
 */
const slot = (name: string) => [{ id: name, name }]

/** The same list for everybody: the conditions decide who sees what, and where. */
const banners: (Banner & { id: string; name: string })[] = [
  {
    id: 'b-101',
    name: 'blocked-ip',
    type: 'ERROR',
    slots: slot('banner-system-critical'),
    condition: 'getBlockedIpText()',
    text_ru: '{{ getBlockedIpText() }}',
    text_en: '{{ getBlockedIpText() }}',
    icon: 'alertWarning-20-filled',
    buttons: [
      { id: 'b-101-1', type: 'FILLED', text_ru: 'Разблокировать', text_en: 'Unblock', action: 'openUnblockIpModal' },
    ],
  },
  {
    id: 'b-102',
    name: 'blocked-account',
    type: 'ERROR',
    slots: slot('banner-system-critical'),
    condition: 'customer.blocked == "money"',
    text_ru: '{{ getBlockedAccountText() }}',
    text_en: '{{ getBlockedAccountText() }}',
    icon: 'alertWarning-20-filled',
    buttons: [
      { id: 'b-102-1', type: 'FILLED', text_ru: 'Пополнить баланс', text_en: 'Top up', url: '/pay' },
      {
        id: 'b-102-2',
        type: 'OUTLINED',
        text_ru: 'Обещанный платеж',
        text_en: 'Promised payment',
        action: 'openPromisedPayModal',
      },
    ],
  },
  {
    id: 'b-103',
    name: 'low-balance',
    type: 'WARNING',
    slots: slot('banner-system-critical'),
    condition: '!customer.blocked && customer.dailyRate > 0 && customer.payDays <= 7',
    text_ru: '{{ getLowBalanceText() }}',
    text_en: '{{ getLowBalanceText() }}',
    icon: 'walletCreditCard-24-outlined',
    closable: true,
  },
  {
    id: 'b-201',
    name: 'mysql-oversize',
    type: 'WARNING',
    slots: slot('banner-system-notice'),
    condition: 'isMysqlOversizeLimit()',
    text_ru: '{{ getMysqlOversizeText() }}',
    text_en: '{{ getMysqlOversizeText() }}',
    buttons: [
      {
        id: 'b-201-1',
        type: 'OUTLINED',
        text_ru: 'Показать базы',
        text_en: 'Show databases',
        action: 'openMysqlMaxSizeModal',
      },
    ],
  },
  {
    id: 'b-202',
    name: 'protect-account',
    type: 'INFO',
    slots: slot('banner-system-notice'),
    condition: 'page("/main") && !customer.blocked && isPasskeySupportsAndNotEnabled()',
    text_ru: '**Защитите аккаунт.** С ключом доступа войти сможете только вы, даже если пароль узнает кто-то другой.',
    text_en: '**Protect your account.** With a passkey only you can sign in, even if somebody learns your password.',
    icon: 'passkey-20-outlined',
    closable: true,
    buttons: [
      { id: 'b-202-1', type: 'FLAT', text_ru: 'Добавить ключ', text_en: 'Add a passkey', url: '/settings/security' },
    ],
  },
  {
    id: 'b-301',
    name: 'cloud-backups',
    type: 'CUSTOM',
    slots: slot('banner-system-promo'),
    condition: 'customer.plan.group != "free" && (page("/main") || page("/cloud/**"))',
    text_ru: '**Резервные копии серверов** — первый месяц бесплатно',
    text_en: '**Server backups**: the first month is free',
    sub_text_ru: 'Копия каждую ночь, восстановление в один щелчок',
    sub_text_en: 'A copy every night, restored with one click',
    background_image: '/files/banners/backups.svg',
    link: '/cloud/servers/list',
    closable: true,
    max_views_per_customer: 50,
  },
  {
    id: 'b-401',
    name: 'maintenance-night',
    type: 'NEWS',
    slots: slot('news'),
    condition: 'page("/support/**") || page("/domains/**")',
    text_ru: 'В ночь на воскресенье с 2:00 до 3:00 регистрация доменов будет недоступна',
    text_en: 'Domains can’t be registered on Sunday night from 2:00 to 3:00',
    closable: true,
  },
  {
    id: 'b-501',
    name: 'dns-changes',
    type: 'INFO',
    slots: slot('panel-below-header'),
    condition: 'page("/dns/**")',
    text_ru: 'Изменения в DNS расходятся по интернету до суток.',
    text_en: 'It takes up to a day for DNS changes to reach everybody.',
    closable: true,
  },
]

/** What one customer has seen and closed. */
const history = worldState(() => ({ closed: new Set<string>(), views: new Map<string, number>() }))

/**
 * The open service may be called without a world, so its methods must not count on one; those of
 * the customer's service use it directly.
 */
export default [
  ...implementOpen(BannerServiceHttpClient, {
    // Any target but CP gets an empty list, not an error.
    getBanners: ({ target }) => ({ banner_list: target === 'CP' ? banners : [] }),
    // The search goes by name, not by id; an unknown name leaves banner undefined.
    getPreviewBanner: ({ banner_name }) => ({ banner: banners.find(({ name }) => name === banner_name) }),
    hit({ event_type, entity_type, entity_id }, world) {
      // An event must carry all three fields, and this is checked even when there is no world to
      // count in.
      if (!event_type || !entity_type || !entity_id) return { error: { code: 'INVALID_EVENT' } }
      // Only views are counted, and only for a known customer. Other events, such as clicks, are
      // accepted and leave no trace.
      if (world && event_type === 'HIT_EVENT_TYPE_VIEW') {
        const { views } = history(world)
        // The first view finds no entry and stores 1, the second stores 2. The id is not looked up
        // in the list, but getActiveBanners reads counts only for ids that are in it.
        views.set(entity_id, (views.get(entity_id) ?? 0) + 1)
      }
      return {}
    },
  }),

  ...implement(CustomerBannerServiceHttpClient, {
    closeBanner({ banner_id }, world) {
      // Unknown ids stop here, so the closed set holds nothing but ids from the list. Closing the
      // same banner twice changes nothing, since it is a set.
      if (!banners.some(({ id }) => id === banner_id)) return { error: { code: 'BANNER_NOT_FOUND' } }
      history(world).closed.add(banner_id)
      return {}
    },
    getActiveBanners(_, world) {
      const { closed, views } = history(world)
      // The order of the list is kept. With the eight banners above, closing b-102 leaves seven
      // ids, and one that was never viewed is reported with a count of 0. Neither the conditions
      // nor max_views_per_customer play a part here.
      const open = banners.map(({ id }) => id).filter((id) => !closed.has(id))
      return {
        banner_ids: open,
        active_banners: open.map((id) => ({ banner_id: id, current_view_count: views.get(id) ?? 0 })),
      }
    },
  }),
]

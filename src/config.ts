/**
 * Every deployment setting. The values come from `/config.js`, which the provider edits; the page loads it before the
 * panel. What is left empty there stays off: the panel calls no outside host that is not named here.
 */
export interface Settings {
  /** Origin of the back-end API, e.g. "https://api.provider.example"; empty: the panel's own origin. */
  apiOrigin: string
  /** Origin of the older panel's endpoints; empty: the panel's own origin. */
  legacyApiOrigin: string
  /** Origin of the live events; empty: the panel's own origin. "off": no live events. */
  emitterOrigin: string
  imageUploadUrl: string
  /** Origin of the AI endpoint that the playground talks to; empty: the panel's own origin. */
  llmApiOrigin: string
  /** Base address of the AI gateway in the customers' programs; empty: `llmApiOrigin` with "/v1". */
  aiGatewayUrl: string
  /** Documentation of the AI gateway, and of the client libraries that its samples use. */
  aiDocsUrl: string
  aiLibrariesDocsUrl: string
  /** Cached replies stored before this moment (ISO date) are dropped. */
  cacheCompatibilityDate: string
  disableGlobalCache: boolean
  /** Address of the file storage, to which forms upload. */
  fileUploadUrl: string
  /** Errors whose stack holds this text, e.g. the address of a browser extension, are not reported to the provider. */
  ignoredErrorSource: string

  /** Endpoint of the object storage, without a final "/"; a path alone lies on the panel's own origin. */
  S3_URI: string
  /** Domain behind ".s3.ru1.storage." in the host names of buckets. */
  s3Domain: string
  CLOUDPAYMENTS_KEY: string
  /** Key of the service that suggests companies, banks and addresses; without one the fields are plain. */
  DADATA_API_KEY: string
  /** Origin of that service; empty: the panel's own. */
  suggestionsOrigin: string
  STATIC_FILES_HOST: string
  APP_CLIENT_IMG_PROXY_BASE_URL: string
  APP_CLIENT_ICONS_BASE_URL: string
  APP_CLIENT_STATIC_BASE_URL: string
  FIREBASE_CONFIG: Record<
    'apiKey' | 'authDomain' | 'projectId' | 'storageBucket' | 'messagingSenderId' | 'appId' | 'vapidKey',
    string
  > | null

  /** A theme laid over that of the panel's own components: colours, sizes, classes; see kit/theme.ts. */
  zorunUi: { theme?: object } | null

  /** Fixed value of the header "x-token" of a sign-in. A back end that expects one answers 403 without it. */
  signInToken: string
  /** Features switched on beside the built-in ones; "-name" switches one off. The last word on a name holds. */
  features: string[]
  /** First path segments under /cloud opened beside the built-in ones, e.g. "k8s"; "-cdn" closes one of these. */
  cloudSections: string[]
  /** Domains of the provider to whose https pages a sign-in may lead on. */
  providerDomains: string[]

  siteUrl: string
  siteDomain: string
  orderUrl: string
  offerUrl: string
  privacyUrl: string
  /** What a domain's registrant agrees to: a PDF. */
  personalDataConsentUrl: string
  /** The law that has registrants confirmed through the state identity service, and the government's act that follows it. */
  esiaLawUrl: string
  esiaLegalActUrl: string
  cookiePolicyUrl: string
  /** Its host: the articles' paths, /ru/kb/…, are joined to it. */
  knowledgeBaseUrl: string
  /** Documentation of the API for the customers' programs. */
  apiDocsUrl: string
  /** Rules of the cashback promotion of New Year 2025. */
  newYear2025RulesUrl: string
  newYear2026NewsUrl: string
  /** Where the New Year quest leads: the page about the cloud, and the one for projects beyond a task's budget. */
  cloudPageUrl: string
  questOverBudgetUrl: string
  partnershipRulesUrl: string
  /** Where partners' sites fetch the banners from; empty: the origin that the partner has opened. */
  panelOrigin: string
  /** Rules of the promotion that gives a domain away with another. */
  giftDomainRulesUrl: string
  /** By a zone's name in Unicode: the countries that its registrants must come from. */
  ZONE_COUNTRY_RESTRICTIONS: Partial<Record<string, string[]>>
  /** The hosting plans whose payment earns bonus domains. */
  bonusDomainPlans: string[]
  /** Origin of the page by which the payment gateway reports that it is done; empty: the panel's own. */
  paymentReturnOrigin: string
  /** Page with every way to reach the provider, by language. */
  contactsUrls: Record<'ru' | 'en', string>
  supportEmail: string
  customerRelationsEmail: string
  /** Shown at the foot of the sign-in page, by label. */
  supportPhones: { label: string; number: string }[]
  telegramSupportUrl: string
  telegramChannelUrl: string
  vkPageUrl: string
  /** Host of the servers' consoles; without it the terminal window offers none. */
  vncUrl: string

  /** Hosting servers that have no PHP newer than 8.0; "web2*" names all whose names begin so. */
  serversWithoutNewPhp: string[]
  /**
   * Domains below this one are the provider's technical names; no customer binds them to a site. It must not lie below the
   * panel's cookie domain, or the customers' sites receive the session of everybody who visits them.
   */
  applicationDomain: string
  /** The provider's name servers: the first and the second under each of three of its domains, the one in "ru" last. */
  nameServers: string[]
  /** Shown as an example where a name server's address is asked for. */
  sampleNameServerIp: string
  /** Of each mail service that a zone can be pointed at: its exchangers, the preferred first, and its SPF domain. */
  mailServices: Record<'zorun' | 'google' | 'yandex' | 'mailru', { exchangers: string[]; spfDomain: string }>
  mailruBrand: string
  /** Where the webmail stands; its sign-in page is "/index.php" below that. */
  webmailUrl: string
  /** By a domain's `registrar`: that registrar's own domain, and its help page on name servers. */
  outsideRegistrars: Record<string, { domain: string; helpUrl: string }>
  /** phpMyAdmin on a hosting server; `{server}` stands for the server's name. */
  phpMyAdminUrl: string
  /** Behind the login in the host name for MySQL connections from outside. */
  externalMysqlDomain: string
  /** Behind "sphinx.<login>." in the host name for Sphinx connections from outside. */
  externalSphinxDomain: string
  /** The manual of Sphinx itself. */
  sphinxDocsUrl: string
  /** Behind a hosting server's short name in its full one. */
  HOSTING_SERVER_DOMAIN: string
  /** The web tools of cloud databases stand one label below this domain; /adminer hands their passwords to no other host. */
  databaseToolDomain: string
  /** Of cloud PostgreSQL: the root certificate for TLS connections, and the article in the knowledge base. */
  postgresqlCertificateUrl: string
  postgresqlHelpUrl: string
  /** Shown as an example where the SEO tools ask for a site. */
  sampleSiteDomain: string
  /** The article on putting a sitemap onto a site. */
  sitemapHelpUrl: string
  /** The site of the PHP manual. */
  phpManualUrl: string

  /** The customer's contract without a stamp, as a file: a path of the panel's host, or a whole address. */
  contractUrl: string
  /** Where signed contracts are sent, by language; may hold "<br>". */
  contractPostalAddress: Record<'ru' | 'en', string>
  /** The operator of the electronic document exchange: its site, and the customer's account there. */
  edoOperatorUrl: string
  edoAccountUrl: string
  /** Shown as an example where the address for papers is asked for. */
  samplePostalAddress: string
  /** The post's site, whose page "/tracking" follows a letter. */
  postTrackingOrigin: string
  /** The one account with so many paper orders that their list refreshes less often. */
  slowPaperOrdersAccountId: number | null

  /** Pages of the phone app in the two stores. */
  iosAppUrl: string
  androidAppUrl: string

  /** The compensation of 2026: who gets it, until when its texts show ("yyyy-MM-dd"), and when charging resumes for whom. */
  billingCompensation: {
    registeredUntil: string
    endsOn: string
    /** The texts are Markdown; {0} stands for the date, {1} for the payment page. */
    groups: { group: string; startsOn: string; text_ru: string; text_en: string }[]
  }
  /** Days between the blocking of an account and the removal of its cloud services. */
  cloudServicesRemovalDelay: number
  /** In roubles, for what no service tells. Customers agree to these sums: they have to be those that are charged. */
  prices: {
    /** Codes of the second factor by SMS, a month. */
    smsCodes: number
    /** Emergency notices by SMS, a day. */
    emergencySms: number
    /** Each manual copy after the first, a day. */
    manualCopy: number
    /** Sending subscribed papers. */
    papers: number
    /** What an order of single papers asks for when money is short. */
    paperOrder: number
    /** The first days of those who come back to a paid plan. */
    comeback: number
    /** Renewing a .ru or .рф name, for who holds up to 10, up to 100 or more of them. */
    renewals: [number, number, number]
    /** A day, from the smallest plan to the largest. Memcached costs what Redis does. */
    redis: [number, number, number]
    tarantool: [number, number, number]
    sphinx: [number, number, number]
  }
  /** What is sold but not charged for at the moment. Before their orders the panel then says so. */
  unbilledProducts: ('servers' | 'seo')[]
  /** Id or name of the banner that opens the New Year promotion. */
  newYearBannerId: string

  /** Outside counters and widgets; each stays off while empty. */
  metricaId: string
  googleTagId: string
  googleTagHost: string
  vkPixelId: string
  /** Number of the audience of those who have paid. */
  vkPurchaseAudience: number
  topRatingId: string
  /** Feedback widget: its script, and the surveys on the pages of the SEO tools and elsewhere. */
  appziScriptUrl: string
  appziSeoSurveyId: string
  appziSurveyId: string
}

const defaults: Settings = {
  apiOrigin: '',
  legacyApiOrigin: '',
  emitterOrigin: '',
  imageUploadUrl: '/cloud/image/upload',
  llmApiOrigin: '',
  aiGatewayUrl: '',
  aiDocsUrl: 'https://zorun.example/help/ai',
  aiLibrariesDocsUrl: 'https://zorun.example/help/ai/libraries',
  cacheCompatibilityDate: '2026-12-28',
  disableGlobalCache: false,
  fileUploadUrl: '/upload',
  ignoredErrorSource: '',
  S3_URI: '/object-storage',
  s3Domain: 'zorun.example',
  CLOUDPAYMENTS_KEY: '',
  DADATA_API_KEY: '',
  suggestionsOrigin: '',
  STATIC_FILES_HOST: '/files',
  APP_CLIENT_IMG_PROXY_BASE_URL: '',
  APP_CLIENT_ICONS_BASE_URL: '/icons',
  APP_CLIENT_STATIC_BASE_URL: '',
  FIREBASE_CONFIG: null,
  zorunUi: null,
  signInToken: '',
  features: [],
  cloudSections: [],
  providerDomains: [],
  siteUrl: 'https://zorun.example',
  siteDomain: 'zorun.example',
  orderUrl: 'https://zorun.example/order',
  offerUrl: 'https://zorun.example/offer',
  privacyUrl: 'https://zorun.example/privacy',
  personalDataConsentUrl: 'https://zorun.example/personal-data-consent.pdf',
  esiaLawUrl: 'http://publication.pravo.gov.ru/',
  esiaLegalActUrl: 'https://regulation.gov.ru/',
  cookiePolicyUrl: 'https://zorun.example/cookies',
  knowledgeBaseUrl: 'https://zorun.example',
  apiDocsUrl: 'https://zorun.example/help/api',
  newYear2025RulesUrl: 'https://zorun.example/promo/new-year-2025',
  newYear2026NewsUrl: 'https://zorun.example/news/new-year-2026',
  cloudPageUrl: 'https://zorun.example/cloud',
  questOverBudgetUrl: 'https://zorun.example/cloud/grant',
  partnershipRulesUrl: 'https://zorun.example/ru/partnership-rules',
  panelOrigin: '',
  giftDomainRulesUrl: 'https://zorun.example/promo/gift-domain',
  ZONE_COUNTRY_RESTRICTIONS: { kz: ['KZ'] },
  bonusDomainPlans: ['Start', 'Site', 'Pro', 'Business', 'Studio', 'Agency'].map((plan) => `Zorun ${plan}`),
  paymentReturnOrigin: '',
  contactsUrls: { ru: 'https://zorun.example/contacts', en: 'https://zorun.example/en/contacts' },
  supportEmail: 'support@zorun.example',
  customerRelationsEmail: 'clients@zorun.example',
  supportPhones: [],
  telegramSupportUrl: '',
  telegramChannelUrl: '',
  vkPageUrl: '',
  vncUrl: '',
  serversWithoutNewPhp: [],
  applicationDomain: 'zorun-apps.example',
  nameServers: ['zorun.example', 'zorun-dns.example', 'zorun-ru.example'].flatMap((domain) => [
    `ns1.${domain}`,
    `ns2.${domain}`,
  ]),
  sampleNameServerIp: '198.51.100.53',
  mailServices: {
    zorun: { exchangers: ['mx1.zorun.example', 'mx2.zorun.example'], spfDomain: 'zorun.example' },
    google: {
      exchangers: ['', 'alt1.', 'alt2.', 'alt3.', 'alt4.'].map((prefix) => `${prefix}aspmx.l.google.com`),
      spfDomain: '_spf.google.com',
    },
    yandex: { exchangers: ['mx.yandex.net'], spfDomain: '_spf.yandex.net' },
    mailru: { exchangers: ['emx.mail.ru'], spfDomain: '_spf.mail.ru' },
  },
  mailruBrand: 'Mail.ru',
  webmailUrl: 'https://webmail.zorun.example',
  outsideRegistrars: {
    dozuz: { domain: 'dozuz.example', helpUrl: 'https://dozuz.example/help' },
    r01: { domain: 'r01.ru', helpUrl: 'https://help.r01.ru/' },
    nicru: { domain: 'nic.ru', helpUrl: 'https://www.nic.ru/help/' },
  },
  phpMyAdminUrl: 'https://{server}.zorun.example/phpMyAdmin',
  externalMysqlDomain: 'mysql.zorun.example',
  externalSphinxDomain: 'zorun.example',
  sphinxDocsUrl: 'https://sphinxsearch.com/docs/',
  HOSTING_SERVER_DOMAIN: 'zorun.example',
  databaseToolDomain: 'db.zorun.example',
  postgresqlCertificateUrl: 'https://zorun.example/cloud/root.crt',
  postgresqlHelpUrl: 'https://zorun.example/help/cloud-postgresql',
  sampleSiteDomain: 'example.ru',
  sitemapHelpUrl: 'https://zorun.example/help/sitemap',
  phpManualUrl: 'https://www.php.net',
  contractUrl: '/document/download/contract',
  contractPostalAddress: {
    ru: '190000, Санкт-Петербург,<br>а/я 100, Zorun', // ru only
    en: 'Zorun, PO box 100,<br>Saint Petersburg, 190000, Russia',
  },
  edoOperatorUrl: 'https://edo.example',
  edoAccountUrl: 'https://online.edo.example',
  samplePostalAddress: '190000, Санкт-Петербург, ул. Садовая, д. 1', // ru only
  postTrackingOrigin: 'https://www.pochta.ru',
  slowPaperOrdersAccountId: null,
  iosAppUrl: '',
  androidAppUrl: '',
  billingCompensation: { registeredUntil: '2026-11-02', endsOn: '2027-01-01', groups: [] },
  cloudServicesRemovalDelay: 14,
  prices: {
    smsCodes: 50,
    emergencySms: 6.67,
    manualCopy: 2,
    papers: 100,
    paperOrder: 1150,
    comeback: 10,
    renewals: [420, 199, 179],
    redis: [2, 4, 9],
    tarantool: [4, 5, 7],
    sphinx: [2, 4, 14],
  },
  unbilledProducts: ['seo'],
  newYearBannerId: '',
  metricaId: '',
  googleTagId: '',
  googleTagHost: '',
  vkPixelId: '',
  vkPurchaseAudience: 0,
  topRatingId: '',
  appziScriptUrl: '',
  appziSeoSurveyId: '',
  appziSurveyId: '',
}

declare global {
  interface Window {
    ZORUN_CONFIG?: Partial<Settings>
  }
}

const own = globalThis.window?.ZORUN_CONFIG
export const settings: Readonly<Settings> = {
  ...defaults,
  ...own,
  // Who names his own keeps the others.
  mailServices: { ...defaults.mailServices, ...own?.mailServices },
  prices: { ...defaults.prices, ...own?.prices },
}

declare const __BUILD_ID__: string
/** Names this build of the panel. */
export const buildId = __BUILD_ID__

/** An absolute origin for a setting that may be empty. */
export const originOf = (setting: string) => setting || globalThis.location?.origin || ''

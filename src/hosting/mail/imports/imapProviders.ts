import { settings } from '@/config'
import { t } from '@/core/text/i18n'
import { IMAP_HOSTS } from '@/service-definitions/mailProtected.v1'

export type ImapProvider = keyof typeof IMAP_HOSTS | 'other'

export const imapProviders = (): { id: ImapProvider; name: string; icon: string }[] => [
  { id: 'yandex', name: 'Yandex', icon: 'yandexLogo-16-filled' },
  { id: 'mailru', name: settings.mailruBrand, icon: 'mailru-16-filled' },
  { id: 'rambler', name: 'Rambler.ru', icon: 'rambler-16-filled' },
  { id: 'yahoo', name: 'Yahoo', icon: 'yahooLogo-16-filled' },
  { id: 'gmail', name: 'Gmail', icon: 'google-16-filled' },
  { id: 'other', name: t('Другие'), icon: 'mailCircle-16-filled' },
]

export const providerOf = (host: string) =>
  (Object.entries(IMAP_HOSTS).find(([, known]) => known === host)?.[0] ?? 'other') as ImapProvider

export const GOOGLE_APP_PASSWORDS_URL = 'https://myaccount.google.com/apppasswords'

import { ref } from 'vue'
import { ownPath } from '@/core/links/addresses'
import { formatDate } from '@/core/text/dates'
import { t } from '@/core/text/i18n'
import type { BannerButton } from '@/service-definitions/promoManager.v1'
import { useBlockedIpStore } from '@/session/blockedIp/blockedIpStore'
import { useCustomerStore } from '@/session/customer'
import { usePasskeyStore, useTwofaStore } from '@/session/protection'
import { useWebAuthn } from '@/session/webAuthn'
import { settings } from '@/config'
import { loadMarkdown } from '@/uikit/text/markdown'
import { isSectionOpen } from '../routing/access'
import { hasPage } from '../routing/hasPage'
import { hasDialog } from '../sections/dialogs'
import { collectConditionFunctions } from './conditions'
import { expressionsOf, loadConditionSources } from './conditionSources'
import { translationOf, type Banner } from './display'
import { billingCompensationText, isRegisteredByCutoff } from './billingCompensation'
import { useMysqlOversize } from './useMysqlOversize'

/** Whether a link would only lead this customer back. Files and other sites are no pages of the panel. */
function isClosed(address: string) {
  const path = ownPath(address)?.replace(/[?#].*/, '')
  return !!path && hasPage(path) && !isSectionOpen(path)
}

/** The customer's facts that the texts of banners are made of, and the actions of their buttons. */
export function useBannerActions() {
  const customerStore = useCustomerStore()
  const blockedIpStore = useBlockedIpStore()
  const oversize = useMysqlOversize()
  const protection = useProtection()

  function getBlockedIpText() {
    const { blockedIpInfo, isHostingUnblockedOrPending, isMailUnblockedOrPending } = blockedIpStore
    if (!blockedIpInfo || (isHostingUnblockedOrPending && isMailUnblockedOrPending)) return undefined
    const { customer } = customerStore
    const server = `**${customer.getServerName()}**`
    const [place, consequence] = isMailUnblockedOrPending
      ? [t('хостинговом сервере {0}', [server]), t('Доступ к сайтам заблокирован')]
      : isHostingUnblockedOrPending
        ? [t('почтовом сервере'), t('Доступ к почте заблокирован')]
        : [t('почтовом и хостинговом сервере {0}', [server]), t('Доступ к почте и сайтам заблокирован')]
    return `${t('Ваш IP-адрес **{0}** был заблокирован на {1}', [customer.getClientIp(), place])}. ${consequence}.`
  }

  const topUp = () =>
    isClosed('/pay')
      ? t('Обратитесь к владельцу основного аккаунта или в поддержку.')
      : `${t('Пополните баланс в ')}[${t('разделе оплата')}](/pay).`
  function promisedPay() {
    if (!customerStore.customer.isAllowedToPromise()) return ''
    const reason = t('если у вас нет возможности оплатить услуги в данный момент')
    return ` ${t('Или воспользуйтесь')} ${t('обещанным платежом')}, ${reason}.`
  }

  function getLowBalanceText() {
    const { customer } = customerStore
    let lead = ''
    if (customer.getPayDays() > 0) lead = `**${t('На вашем счету осталось мало средств')}.**`
    else if (customer.getSummaryTotalRate() > 0) lead = `**${t('На вашем счету не осталось средств')}.**`
    return `${lead} ${topUp()}${promisedPay()}`
  }

  function getBlockedAccountText() {
    const { customer } = customerStore
    if (!customer.isBlockedByMoney())
      return `**${t('Аккаунт заблокирован')}.** ${t('Чтобы узнать причину, напишите в [техническую поддержку](/support).')}`
    return `**${t('Аккаунт заблокирован из-за недостатка средств')}.** ${topUp()}${promisedPay()}`
  }

  function getMysqlOversizeText() {
    if (!oversize.value) return undefined
    const { currentSize, currentLimit, isBlocked, blockDate, blockLimitMin, blockLimitMax } = oversize.value
    let consequence = t(
      'Если размер баз данных вырастет до **{0} Мб**, мы будем вынуждены ограничить права на запись для всех БД.',
      [blockLimitMax],
    )
    if (isBlocked)
      consequence = t('Мы ограничили права на запись для всех БД, до возвращения объема не превышающего **{0} Мб**.', [
        blockLimitMin,
      ])
    else if (blockDate)
      consequence = t(
        'Если объем данных не будет уменьшен **до {0} Мб до {1}**, мы будем вынуждены ограничить права на запись для всех БД.',
        [blockLimitMin, blockDate],
      )
    const size = t('**Объем данных MySQL превышает размер дисковой квоты** (**{0} Мб** из **{1} Мб**).', [
      currentSize,
      currentLimit,
    ])
    return `${size} ${consequence}`
  }

  function getCloudServicesRemoveDate() {
    const [day = NaN, month = NaN, year = NaN] = customerStore.customer.getBlockDate().split('.').map(Number)
    return formatDate(new Date(year, month - 1, day + settings.cloudServicesRemovalDelay), 'dd.MM.yyyy')
  }

  const conditionFunctions = {
    isRegisteredByBillingCutoff: () => isRegisteredByCutoff(customerStore.customer),
    getBillingCompensationText: () => billingCompensationText(customerStore.customer),
    hasBillingCompensationText: () => Boolean(billingCompensationText(customerStore.customer)),
    getCloudServicesRemoveDate,
    getPasswordUpdateUntilDate: () => formatDate(customerStore.customer.getUserUpdatePasswordDate(), 'dd.MM.yyyy'),
    getBlockedAccountText,
    getBlockedIpText,
    getLowBalanceText,
    getMysqlOversizeText,
    isMysqlOversizeLimit: () => (oversize.value?.currentSize ?? 0) > (oversize.value?.blockLimitMin ?? 0),
    isPasskeySupportsAndNotEnabled: protection.isWeak,
    hostingIsWaitingToUnblock: () => blockedIpStore.blockedIpInfo?.isHostingWaiting ?? false,
    mailIsWaitingToUnblock: () => blockedIpStore.blockedIpInfo?.isMailWaiting ?? false,
    hasPhpshop2017Promo: () => customerStore.customer.hasPhpshop2017Promo(),
  }

  /** What some of the functions have to ask the back end first; until then they say nothing. */
  const facts: Record<string, (() => Promise<unknown>) | undefined> = {
    getBlockedIpText: blockedIpStore.ensureBlockedIpInfo,
    hostingIsWaitingToUnblock: blockedIpStore.ensureBlockedIpInfo,
    mailIsWaitingToUnblock: blockedIpStore.ensureBlockedIpInfo,
    isPasskeySupportsAndNotEnabled: protection.load,
  }
  /** What banners may wait for is asked for together with them: on a slow line each round of requests takes a while. */
  const askAhead = () => Object.values(facts).forEach((load) => void load?.())

  /** All that these banners wait for; returns the sources. Without their markup they would appear first and grow later. */
  async function loadAnswers(banners: Banner[]) {
    const called = banners.flatMap((banner) => collectConditionFunctions(...expressionsOf(banner)))
    const texts = banners.map(({ text_ru, text_en }) => translationOf({ ru: text_ru, en: text_en }))
    const [sources] = await Promise.all([
      loadConditionSources(banners),
      ...[...new Set(called)].map((name) => Object.hasOwn(facts, name) && facts[name]?.()),
      ...texts.map((text) => loadMarkdown(text)),
    ])
    return sources
  }

  /** A button whose dialog nobody has registered would do nothing, so it isn't offered. */
  function isButtonAvailable({ action, url = '' }: BannerButton) {
    if (!action) return !isClosed(url)
    if (action === 'openPromisedPayModal' && !customerStore.customer.isAllowedToPromise()) return false
    return hasDialog(action)
  }

  return { conditionFunctions, askAhead, loadAnswers, isButtonAvailable }
}

/** Whether the account has no second factor, or no passkey on a device that could hold one; false until that is known. */
function useProtection() {
  const passkeyStore = usePasskeyStore()
  const twofaStore = useTwofaStore()
  const { isSupported, supportsWebAuthn } = useWebAuthn()
  const isKnown = ref(false)
  return {
    load: () =>
      Promise.all([supportsWebAuthn(), twofaStore.loadMethods(), passkeyStore.loadPasskeys()]).then(
        () => void (isKnown.value = true),
        () => {},
      ),
    isWeak: () =>
      isKnown.value &&
      (twofaStore.methods.every(({ enabled }) => !enabled) || (isSupported.value && !passkeyStore.passkeys.length)),
  }
}

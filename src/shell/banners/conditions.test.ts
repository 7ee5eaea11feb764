import { beforeEach, describe, expect, it, vi } from 'vitest'
import { collectConditionSources, evaluateBannerCondition, matchRoutePattern, renderBannerText } from './conditions'

const context = {
  page: '/cloud/servers/1/stats',
  sources: { customer: { login: 'anna', payDays: '7', plan: { group: 'free' }, tags: ['a'] }, balance: null },
  functions: { getText: () => '**Мало средств**', getNothing: () => undefined, isTrue: () => true },
}
beforeEach(() => void vi.spyOn(console, 'warn').mockImplementation(() => {}))

describe('banner conditions', () => {
  it.each([
    ['', true],
    ['page("/cloud/**") && customer.payDays <= 7', true],
    ["customer.plan.group == 'free'", true],
    ['customer.payDays === 7', false],
    ['customer.payDays == 7', true],
    ['!isTrue() || customer.login != "anna"', false],
    ['isTrue() || isTrue() && false', true],
    ['(isTrue() || isTrue()) && false', false],
    [String.raw`"say \"hi\" && bye" == 'say "hi" && bye'`, true],
    // What isn't known decides on null.
    ['balance.effective_balance < 100', false],
    ['balance.effective_balance == null && !missing', true],
    // Nothing but the data's own fields, and nothing half read.
    ['constructor.constructor', false],
    ['customer.constructor || customer.login.length || toString', false],
    ['constructor()', false],
    ['isTrue() isTrue()', false],
    ['isTrue(', false],
    ['isTrue() && alert`1`', false],
  ])('%s', (condition, shown) => expect(evaluateBannerCondition(condition, context)).toBe(shown))

  it.each([
    ['{{getText()}}. Осталось {{ customer.payDays }} дн.', '**Мало средств**. Осталось 7 дн.'],
    ['{{ "}}" }} { }', '}} { }'],
    ['Ваш баланс: {{ balance.balance }}', null],
    ['{{ getNothing() }}', null],
    ['{{ customer }}', null],
    ['{{ customer. }}', null],
  ])('renders %s', (text, rendered) => expect(renderBannerText(text, context)).toBe(rendered))

  it('names each source once', () =>
    expect(collectConditionSources('a.b && page("/x") && true', ['{{ a.c }} b.d {{ e.f }}', ''])).toEqual(['a', 'e']))

  it.each([
    ['/**', '/', true],
    ['/cloud/**', '/cloud', true],
    ['/cloud/**', '/cloud/servers/1/stats', true],
    ['/cloud/*', '/cloud/servers', true],
    ['/cloud/*', '/cloud', false],
    ['/cloud/*', '/cloud/servers/1', false],
    ['/cloud/**/stats', '/cloud/stats', true],
    ['/cloud/**/stats', '/cloud/servers/1/stats', true],
    ['/cloud/**/stats', '/cloud/servers/1', false],
    ['domains?tab=1', '/domains//?x=/y#z', true],
    ['/Domains', '/domains', false],
  ])('%s on %s', (pattern, path, matches) => expect(matchRoutePattern(pattern, path)).toBe(matches))
})

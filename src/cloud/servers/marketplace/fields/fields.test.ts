import { mount } from '@vue/test-utils'
import { expect, onTestFinished, test, vi } from 'vitest'
import { h, ref } from 'vue'
import { fakeBackend } from '@/session/fakeBackend'
import { SoftwareFieldType } from '../software'
import { provideServerForm } from './serverForm'
import { useDomainChoice } from './useDomainChoice'
import { rulesOf } from './variables'
import { WpPluginListCodec } from './wpPlugins'

test.each([
  ['^\\p{L}+$', ' имя ', true],
  ['^\\p{L}+$', 'имя1', 'Только буквы — без цифр'],
  ['^[a-z\\_]+$', 'anything 1', true],
  [undefined, '', 'Поле обязательно для заполнения'],
])('the pattern %s judges "%s": %s', (validation_regex, value, verdict) => {
  const common = { variable: 'v', validation_regex, validation_error_text: 'Только буквы &mdash; без цифр' }
  const verdicts = rulesOf({ type: SoftwareFieldType.Text, common }).map((rule) => rule(value as never))
  expect(verdicts.find((one) => one !== true) ?? true).toBe(verdict)
})

test('plug-ins travel in single quotes, and what is no list is none', () => {
  const { serialize, deserialize } = WpPluginListCodec
  expect([serialize(['b', 'a']), serialize([])]).toEqual(["['b','a']", ''])
  expect(["['b','a']", 'elementor', '5', ''].map(deserialize)).toEqual([['b', 'a'], [], [], []])
})

const [reserved, own] = ['new.zorun-apps.example', 'own.zorun-apps.example']
const idn = 'xn--e1afmkfd.xn--p1ai'

test.each([
  ['a new server', '', undefined, reserved],
  ['a form saved with an earlier reservation', 'old.zorun-apps.example', undefined, reserved],
  ['a domain that was just added', 'пример.рф', undefined, idn],
  ['a server with a domain', '', { software_domain: idn, technical_domain: own }, idn],
  ['a server without one', '', { technical_domain: own }, own],
])('the first domain of %s', async (_, given, vps, expected) => {
  await fakeBackend({
    '/v1/vps/manage/subdomain': { vps_subdomain: reserved },
    'domains.get_domains_list': [{ id: 1, fqdn: 'пример.рф' }],
  })
  const value = ref(given)
  const field = { type: SoftwareFieldType.Domain, common: { variable: 'fqdn' }, allow_tech_domain: true }
  const Picker = { setup: () => (useDomainChoice(value, field), () => null) }
  mount({ setup: () => (provideServerForm({ vps: vps && (() => vps) }), () => h(Picker)) })
  await vi.waitFor(() => expect(value.value).toBe(expected))
})

test('a form waits 5 seconds at most for the verdict on a domain', async () => {
  await fakeBackend({
    'domains.get_domains_list': [{ id: 1, fqdn: 'shop.ru' }],
    '/v1/vps/manage/software-requirements': new Promise(() => {}),
  })
  vi.useFakeTimers()
  onTestFinished(() => void vi.useRealTimers())
  const field = { type: SoftwareFieldType.Domain, common: { variable: 'fqdn' } }
  const Picker = { setup: () => (useDomainChoice(ref('shop.ru'), field), () => null) }
  let form!: ReturnType<typeof provideServerForm>
  mount({ setup: () => ((form = provideServerForm({})), () => h(Picker)) })
  await vi.waitFor(() => expect(form.isCheckingDomain.value).toBe(true))
  vi.advanceTimersByTime(5_000)
  expect(form.isCheckingDomain.value).toBe(false)
})

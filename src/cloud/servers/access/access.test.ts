import { mount } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import { nextTick } from 'vue'
import { fakeBackend } from '@/session/fakeBackend'
import { useVpsStore } from '../vpsStore'
import CloudCommonSshKeySelect from './CloudCommonSshKeySelect.vue'
import { serverPasswordRules } from './serverPassword'
import { readPublicKey } from './sshKeys'

test.each([
  ['Abcde1!x', true],
  [' Abcde1-x ', true],
  ['Aa1!";%^&*@()#-_+', true],
  ['Aa1+'.padEnd(63, 'x'), true],
  ['Aa1+'.padEnd(64, 'x'), false],
  ['Abcd1!x', false],
  ['Abcde1!x.', false],
  ['Abcde1!x,', false],
  ['Abc de1!x', false],
  ['Abcdef1x', false],
  ['abcde1!x', false],
])('the password "%s" is taken: %s', (password, isTaken) =>
  expect(serverPasswordRules.every((rule) => rule(password) === true)).toBe(isTaken),
)

const wholeKey = `ssh-ed25519 ${'AAAAC3Nz'.padEnd(68, 'x')}`
const rsaBody = 'AAAAB3NzaC1yc2EAAAADAQABAAABAQC4BdzZpWQRsaw1B0Rt1x9c'
test.each([
  [`${wholeKey}\nlaptop`, `${wholeKey} laptop`],
  ['ssh-ed25519 AAAAC3Nz \n  abc+\nxyz me@laptop', 'ssh-ed25519 AAAAC3Nzabc+xyz me@laptop'],
  ['ssh-rsa\nAAAAB3\nxyz==\nmy@laptop at home\n', 'ssh-rsa AAAAB3xyz== my@laptop at home'],
  ['ssh-rsa AAAAB3\nssh-rsa AAAAB4', 'ssh-rsa AAAAB3\nssh-rsa AAAAB4'],
  [`-- BEGIN SSH2 PUBLIC KEY --\nComment: "laptop"\n${rsaBody}\nxyz==\n--`, `ssh-rsa ${rsaBody}xyz== laptop`],
])('the key "%s" is read as "%s"', (pasted, key) => expect(readPublicKey(pasted)).toBe(key))

test('keys that could not be loaded are asked for again; ticked ones outlast a reload, stand in the selection once, and go when they are deleted', async () => {
  const keys = [1, 2].map((id) => ({ id, name: `key ${id}` }))
  const { answers } = await fakeBackend({ '/v1/vps/sshKey': new Response('', { status: 500 }) })
  const store = useVpsStore()
  await expect(store.loadSshKeys()).rejects.toThrow()
  const block = mount(CloudCommonSshKeySelect, { global: { stubs: { DialogHost: true, ZorunIcon: true } } })
  answers['/v1/vps/sshKey'] = { keys }
  await block.get('[role=alert] button').trigger('click')
  await vi.waitFor(() => expect(block.find('[title="key 2"]').exists()).toBe(true))

  const ticked = () => block.findAll('[aria-pressed=true]').map((chip) => chip.text())
  const selection = () => block.emitted('update:selectedSshKeys')?.at(-1)

  await block.get('[title="key 2"]').trigger('click')
  await store.loadSshKeys()
  await nextTick()
  expect(ticked()).toEqual(['key 2'])
  await block.get('[aria-pressed]').trigger('click')
  expect([ticked(), selection()]).toEqual([['Выбрать все', 'key 1', 'key 2'], [keys]])

  answers['/v1/vps/sshKey'] = { keys: [keys[0]] }
  await store.loadSshKeys()
  await nextTick()
  expect([ticked(), selection()]).toEqual([['key 1'], [[keys[0]]]])
})

import { nextTick } from 'vue'
import { expect, test } from 'vitest'
import { freeze } from './formSurroundings'

test.each([
  { autocomplete: 'new-password', reachable: ['submit'] },
  { autocomplete: 'email', reachable: [] },
])(
  'while a form with "$autocomplete" is sent, $reachable can be reached in it',
  async ({ autocomplete, reachable }) => {
    document.body.innerHTML = `<form>
    <input autocomplete="${autocomplete}" />
    <div><button type="submit"></button><button type="button"></button></div>
  </form>`
    const unfreeze = freeze(document.querySelector('input')!, true)
    await nextTick()
    const controls = [...document.querySelectorAll<HTMLInputElement | HTMLButtonElement>('input, button')]
    expect(controls.filter((control) => !control.closest('[inert]')).map(({ type }) => type)).toEqual(reachable)
    await unfreeze()
    expect(document.querySelector('[inert]')).toBeNull()
  },
)

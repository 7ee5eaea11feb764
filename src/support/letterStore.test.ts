import { expect, test } from 'vitest'
import { useAuthStore } from '@/session/auth'
import { fakeBackend } from '@/session/fakeBackend'
import { useLetterStore } from './letterStore'

const own = { subject: 'Перенос', text: 'Долгое письмо', files: ['act.txt'] }
const linked = { subject: 'Лимиты', text: 'Расширьте' }

/** A letter whose answer arrives when the test says so. */
function send(store: ReturnType<typeof useLetterStore>) {
  let arrive = () => {}
  const delivered = store.deliver('new', [], () => new Promise<void>((resolve) => (arrive = resolve)))
  return () => (arrive(), delivered)
}

test('only the letter that was sent leaves the form, whatever has come there meanwhile', async () => {
  await fakeBackend({})
  const store = useLetterStore()

  Object.assign(store.open('new'), own)
  const ownArrives = send(store)
  store.fill(store.open('new'), linked)
  await ownArrives()
  expect(store.open('new')).toMatchObject({ subject: '', text: '' }) // the link's letter was for that visit

  Object.assign(store.open('new'), own)
  store.fill(store.open('new'), linked)
  const linkedArrives = send(store)
  expect(store.open('new')).toMatchObject({ ...linked, files: undefined })
  await linkedArrives()
  expect(store.open('new')).toMatchObject(own)

  const letter = store.open('new')
  store.fill(letter, linked)
  letter.text = '' // he doesn't want it after all
  expect(store.open('new')).toMatchObject(own)
})

test('a form that is still there after an account switch has no letter', async () => {
  await fakeBackend({})
  const store = useLetterStore()
  Object.assign(store.open('new'), own)
  useAuthStore().notifyAboutSwitch()
  expect(store.unansweredAt('new')).toBeUndefined()
})
